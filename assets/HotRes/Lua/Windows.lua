-- Dialogs that scripts drive, by their resource keys. The client opens and closes them:
--
--   Windows.UI_Notice_Prefab = {Open = function(window) ... end, Close = function() ... end}
--   AssetBundleManager.Instance():LoadWindow('UI_Notice_Prefab')
Windows = {}

function CSharpToEnterWindow(window)
  local script = Windows[window:Name()]
  if script and script.Open then script.Open(window) end
end

function CSharpToCloseWindow(name)
  local script = Windows[name]
  if script and script.Close then script.Close() end
end
