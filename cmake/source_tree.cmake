# The layers from the bottom up. Each may use only what stands above it in this file.

pkg_check_modules(pugixml REQUIRED IMPORTED_TARGET pugixml)
pkg_check_modules(log4cplus REQUIRED IMPORTED_TARGET log4cplus)
pkg_check_modules(icu REQUIRED IMPORTED_TARGET icu-i18n icu-uc)
pkg_check_modules(bullet REQUIRED IMPORTED_TARGET bullet)
pkg_check_modules(freetype REQUIRED IMPORTED_TARGET freetype2)
pkg_check_modules(harfbuzz REQUIRED IMPORTED_TARGET harfbuzz)
pkg_check_modules(muparser REQUIRED IMPORTED_TARGET muparser)
pkg_check_modules(sqlite REQUIRED IMPORTED_TARGET sqlite3)
find_package(OpenSSL REQUIRED)
find_package(CURL REQUIRED)

layer(engine/math)
layer(engine/core        USES engine/math LIBRARIES PkgConfig::log4cplus PkgConfig::icu backtrace)
layer(engine/assets      USES engine/core LIBRARIES PkgConfig::pugixml)
layer(engine/render      USES engine/assets)
layer(engine/animation   USES engine/assets)
layer(engine/physics     USES engine/assets LIBRARIES PkgConfig::bullet)
layer(engine/navigation  USES engine/physics LIBRARIES Recast Detour DetourTileCache)
layer(engine/services    USES engine/assets LIBRARIES PkgConfig::pugixml CURL::libcurl)
layer(engine/bundles     USES engine/services LIBRARIES OpenSSL::Crypto)
layer(engine/utility_ai  USES engine/assets)
layer(engine/input       USES engine/assets)
layer(engine/audio       USES engine/assets)
layer(engine/ui          USES engine/render engine/physics engine/input engine/animation
                         LIBRARIES PkgConfig::freetype PkgConfig::harfbuzz)
# Window, pictures, sound: only the client links it.
layer(engine/device      USES engine/ui engine/audio engine/services LIBRARIES SDL2 vorbisfile png)

layer(net/common       USES engine/core)
layer(net/wire           USES net/common)
layer(net/transport      USES engine/core LIBRARIES OpenSSL::SSL)
layer(net/link           USES net/wire net/transport)

layer(protocol/match     USES net/wire)
layer(protocol/lobbycore USES protocol/match)
layer(protocol/lobby     USES protocol/lobbycore)

# Tests only: the official library must agree with our codec, and not be faster.
find_package(Protobuf REQUIRED)
add_library(official_messages OBJECT EXCLUDE_FROM_ALL tests/net/wire_interop/messages.proto)
protobuf_generate(TARGET official_messages)
target_include_directories(official_messages PUBLIC ${CMAKE_CURRENT_BINARY_DIR})
target_link_libraries(official_messages PUBLIC protobuf::libprotobuf)
layer(net/wire_interop   USES protocol/lobbycore protocol/lobby LIBRARIES official_messages)

layer(game/core          USES protocol/match engine/render engine/animation engine/navigation engine/input engine/audio
                         engine/bundles OWN_TESTS)
test_support(arena OPTIMISED USES game/core)  # a match without rules, in which units drive
tests(game/core USES support/arena)

# Client and server must agree to the bit, whatever the compiler makes of the code. So all that moves a unit is compiled
# once more, without optimisation and in namespaces of its own, and a test lets both drive.
file(GLOB plain_motors CONFIGURE_DEPENDS src/engine/math/*.cpp src/engine/core/*.cpp src/engine/physics/*.cpp
  src/engine/navigation/*.cpp tests/support/arena/*.cpp src/game/core/motors/*_motor.cpp)
add_library(plain_motors OBJECT ${plain_motors} src/game/core/motors/movement_helper.cpp src/game/core/map_service.cpp
  src/game/core/objects/map_object_base.cpp tests/game/core/motors/driving_record.cpp)
target_include_directories(plain_motors PRIVATE src tests)
target_compile_definitions(plain_motors PRIVATE Engine=PlainEngine Vornholt=PlainVornholt)
target_compile_options(plain_motors PRIVATE -O0 -g0 -fno-sanitize=all)
target_link_libraries(plain_motors PRIVATE engine_core engine_physics engine_navigation)
target_link_libraries(game_core_test PRIVATE plain_motors)

unoptimised_if_quick()

# The server
layer(game/server     USES game/core protocol/lobbycore net/link engine/utility_ai OWN_TESTS)
layer(server/ai       USES game/server OWN_TESTS)
layer(server/match    USES server/ai LIBRARIES OpenSSL::Crypto OWN_TESTS)

# The client
layer(nls             USES game/core engine/ui)
add_custom_target(translations COMMAND ${CMAKE_SOURCE_DIR}/tools/make-translations COMMENT "Translation files")
add_dependencies(nls translations)
layer(client/context  USES nls protocol/lobby net/link)
layer(ui/framework    USES client/context OWN_TESTS)
layer(ui/widgets      USES ui/framework LIBRARIES PkgConfig::muparser OWN_TESTS)
layer(lobby           USES ui/widgets game/server OWN_TESTS)
layer(game/client     USES lobby server/match OWN_TESTS)
layer(ui/hud          USES game/client OWN_TESTS)
layer(ui/lobby        USES ui/hud OWN_TESTS)
layer(client/developer USES ui/lobby)
layer(client/launcher USES client/developer OWN_TESTS)  # its scenes have the developer's buttons

layer(dev/devlobby    USES game/core protocol/lobby net/link LIBRARIES OpenSSL::Crypto PkgConfig::sqlite)
# Development scenes; no other program has them.
layer(dev/workbench   USES client/launcher dev/devlobby OWN_TESTS)

program(client     USES client/launcher engine/device)
program(gameserver USES server/match)
program(devlobby   USES dev/devlobby)
program(workbench  USES dev/workbench engine/device)
tool(draw_portraits USES client/launcher engine/device)

# Most tests of the game run the real thing: a match with scripted clients, or the whole client in a player's hands.
test_support(match  USES server/match)
test_support(player USES client/launcher engine/device dev/devlobby)

foreach(folder game/server/objects game/server/motors game/server/skills game/server/objectives game/server/npcs
               server/ai server/match)
  tests(${folder} USES support/match)
endforeach()
add_dependencies(server_match_test gameserver)  # some of its tests start the program
add_dependencies(server_match_bench engine_navigation_bench)  # its yardstick
tests(ui/framework USES ui/widgets engine/device)
tests(ui/widgets   USES ui/widgets engine/device)
foreach(folder lobby game/client ui/hud ui/lobby client/launcher)
  tests(${folder} USES support/player)
endforeach()

tests(dev/workbench USES dev/workbench support/player)
tests(play USES support/player support/match SHARDS 3)  # most of them wait for real time to pass
add_dependencies(play_test client devlobby gameserver)

# What is authored below assets/ and in docs/authoring.md, and how it looks.
tests(content/assets   USES dev/workbench support/arena)
tests(content/pictures USES client/launcher engine/device)
