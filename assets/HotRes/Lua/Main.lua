-- The first script: runs once, when the tables are loaded and the server list is being asked for.
require 'Game'
require 'Windows'

function Main(debug, platform)
  Game.debug = debug
  Game.platform = platform
end
