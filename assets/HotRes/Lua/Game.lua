-- The server's messages, after the client has handled them.
--
--   Game.Listen(1801, function(mails) ... end)     -- the reply as a table
local pb = require 'pb'

Game = {listeners = {}}

function Game.Listen(id, listener)
  local list = Game.listeners[id] or {}
  Game.listeners[id] = list
  list[#list + 1] = listener
end

-- Called by the client with every message; `bytes` is its body.
function Game.OnReceiveMsg(id, errcode, bytes)
  local list = Game.listeners[id]
  if not list or errcode ~= 0 then return end
  local message = pb.decode('Protocol.response' .. id, bytes)
  for _, listener in ipairs(list) do listener(message) end
end
