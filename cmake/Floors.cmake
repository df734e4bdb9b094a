# The house has floors (engine, framework, game). A room is one static library in a floor's folder.
# Headers are found as "engine/physics/Collider.h", and a room finds those of the rooms it USES, and of
# what these use, only: an include that reaches up does not compile.

# Waiting methods in batches of sources make the compiler see doubtful linkage where there is none.
add_compile_options(-Wall -Wextra -Wno-unused-parameter -Wno-subobject-linkage)
if(NOT CMAKE_SYSTEM_PROCESSOR STREQUAL "x86_64")  # others round a * b + c once, and the same seed would play otherwise
  add_compile_options(-ffp-contract=off)
endif()
if(PROJECT_SOURCE_DIR MATCHES "['&]")  # Debian 12's ninja misreads whole paths with these, and takes nothing for done
  string(REGEX REPLACE "[^/a-zA-Z0-9]+" "[^/]*" checkout "${PROJECT_SOURCE_DIR}/")
  string(APPEND CMAKE_CXX_COMPILE_OBJECT " && sed -i \"s|${checkout}|../|g\" <DEP_FILE>")
endif()
if(LAMPLIT_SANITIZE)
  # Between their checks the compiler takes the library's expressions for uninitialized.
  add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer
    -Wno-maybe-uninitialized)
  add_link_options(-fsanitize=address,undefined)
endif()

# Much of compiling is headers, so sources go to the compiler in batches (CMAKE_UNITY_BUILD, which ./play and
# ./test set). Whoever works on some rooms has those compiled file by file: -DLAMPLIT_WORK_ON="game_props;game_player"
set(CMAKE_UNITY_BUILD_BATCH_SIZE 24)

# lamplit_room(<floor> <room> [USES <other rooms, as floor_room>...] [LIBRARIES <outside libraries>...])
# Outside libraries stay private: no other room sees their headers.
function(lamplit_room floor room)
  cmake_parse_arguments(ARG "" "" "USES;LIBRARIES" ${ARGN})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${room}/*.cpp)
  set(target ${floor}_${room})
  add_library(${target} STATIC ${sources})
  target_link_libraries(${target} PUBLIC ${ARG_USES} PRIVATE ${ARG_LIBRARIES})
  if(floor STREQUAL game)  # of a frame's time its rooms take a fiftieth, but most of a build's
    target_compile_options(${target} PRIVATE $<$<CONFIG:Release>:-O1>)
  endif()
  # Its headers are found by itself and by the rooms that use it, however far above.
  set(root ${PROJECT_BINARY_DIR}/include/${target})
  file(MAKE_DIRECTORY ${root}/${floor})
  file(CREATE_LINK ${CMAKE_CURRENT_SOURCE_DIR}/${room} ${root}/${floor}/${room} SYMBOLIC)
  target_include_directories(${target} PUBLIC ${root})
  if(target IN_LIST LAMPLIT_WORK_ON)
    set_target_properties(${target} PROPERTIES UNITY_BUILD OFF)
    if(floor STREQUAL game)  # half of what a file of the game costs
      target_precompile_headers(${target} PRIVATE
        <framework/core/loading/AssetLoad.h> <framework/core/waits/Async.h> <framework/core/events/EventCenter.h>
        <framework/core/values/ExtendUtil.h> <engine/object/Json.h> <engine/ui/Text.h> <game/data/DataMgr.h>)
    endif()
  endif()
endfunction()

# lamplit_test(<name> <libraries>...): every .cpp in the folder <name>, as one test program.
function(lamplit_test name)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/${name}/*.cpp)
  string(REPLACE "${PROJECT_SOURCE_DIR}/" "" path ${CMAKE_CURRENT_SOURCE_DIR}/${name})
  string(REPLACE "/" "_" target ${path})
  add_executable(${target} ${sources})
  target_link_libraries(${target} PRIVATE ${ARGN} checkout GTest::gtest_main)
  if(name MATCHES "^game/")
    add_dependencies(${target} made_content)
  endif()
  add_test(NAME ${target} COMMAND ${target} WORKING_DIRECTORY ${PROJECT_SOURCE_DIR})
  # Two checkouts may run their tests at the same time.
  file(MAKE_DIRECTORY ${PROJECT_BINARY_DIR}/tmp)
  set_tests_properties(${target} PROPERTIES ENVIRONMENT TMPDIR=${PROJECT_BINARY_DIR}/tmp)
  add_dependencies(tests ${target})
endfunction()

# lamplit_bench(<name> <libraries>...): every .cpp in the folder bench/<name>, as one program of measurements.
function(lamplit_bench name)
  file(GLOB sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/bench/${name}/*.cpp)
  add_executable(bench_${name} EXCLUDE_FROM_ALL ${sources})
  target_link_libraries(bench_${name} PRIVATE ${ARGN} checkout benchmark::benchmark_main)
  add_dependencies(bench_${name} made_content)
endfunction()

# lamplit_play(<name> [SERVED] [FAULTLESS] [HEARD] [AGAIN] [options...]): the whole game, played without a window by
# tests/play/<name>.play. SERVED: with a small game server beside it. FAULTLESS: without an error in its log.
# HEARD: with claps of wood, from their beginnings.
# AGAIN: after a restart <name>_again.play goes on with what it left.
function(lamplit_play name)
  cmake_parse_arguments(ARG "SERVED;FAULTLESS;HEARD;AGAIN" "" "" ${ARGN})
  if(ARG_SERVED)
    set(beside ${PROJECT_SOURCE_DIR}/tests/play/served.sh $<TARGET_FILE:gameserver>)
  elseif(ARG_FAULTLESS)
    set(beside ${PROJECT_SOURCE_DIR}/tests/play/faultless.sh)
  elseif(ARG_HEARD)
    set(beside ${PROJECT_SOURCE_DIR}/tests/play/heard.sh)
  endif()
  add_test(NAME play_${name}
    COMMAND ${beside} $<TARGET_FILE:lamplit> --headless --developer --seed 1
            --script ${PROJECT_SOURCE_DIR}/tests/play/${name}.play
            --data ${PROJECT_BINARY_DIR}/play/${name} ${ARG_UNPARSED_ARGUMENTS})
  # Whichever lesson comes in any of them, its card hides nothing.
  set_tests_properties(play_${name} PROPERTIES FIXTURES_REQUIRED fresh_${name} FAIL_REGULAR_EXPRESSION "error: the hint for")
  add_test(NAME play_${name}_begin COMMAND ${CMAKE_COMMAND} -E rm -rf ${PROJECT_BINARY_DIR}/play/${name})
  set_tests_properties(play_${name}_begin PROPERTIES FIXTURES_SETUP fresh_${name})
  if(ARG_AGAIN)
    lamplit_play(${name}_again ${ARG_UNPARSED_ARGUMENTS} --data ${PROJECT_BINARY_DIR}/play/${name})
    set_tests_properties(play_${name}_again PROPERTIES DEPENDS play_${name})
  endif()
endfunction()
