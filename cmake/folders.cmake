# Each declared folder of src/ becomes one library, with its subfolders; tests/<folder>/ has its tests.
#
#   folder(engine/core USES engine/data)    declares src/engine/core, library "engine_core", tests "engine_core_tests"
#   game_folders(core map USES engine/ui)   declares several folders that use each other, and engine/ui
#   folder_programs()                       creates the test programs; call it once, after all folders
#
# Folders are object libraries. So everything that registers itself by name is always linked in, and two folders may use
# each other. A program links its folder and everything that this uses, directly or not.

set(ALL_LIBRARIES PkgConfig::SDL2 PkgConfig::SDL2_IMAGE PkgConfig::GLYPHS PkgConfig::CRYPTO PkgConfig::CURL
    PkgConfig::SQLITE PkgConfig::ZSTD PkgConfig::BOX2D nlohmann_json::nlohmann_json Threads::Threads)

# precompile(name header [flags]): compiles what most sources include, once for all of them. That halves the time of a
# build. ccache identifies the result by the checksum of its text (.sum), so that several working copies share what they
# compile.
function(precompile name header)
  set(result ${PROJECT_BINARY_DIR}/${name}.pch)
  get_directory_property(options COMPILE_OPTIONS)
  separate_arguments(flags UNIX_COMMAND
                     "${CMAKE_CXX_FLAGS} ${CMAKE_CXX_FLAGS_${BUILD_TYPE}} ${CMAKE_CXX20_STANDARD_COMPILE_OPTION} ${ARGN}")
  set(compile ${CMAKE_CXX_COMPILER} ${flags} ${options} -I${PROJECT_SOURCE_DIR}/src -I${PROJECT_SOURCE_DIR}/tests
              -x c++-header ${PROJECT_SOURCE_DIR}/${header})
  # When Debian updates a package, its headers have old dates: ninja doesn't notice, but the compiler refuses the
  # precompiled headers from then on. So they are rebuilt after each change of packages.
  file(GLOB packages /var/lib/dpkg/status)
  add_custom_command(
    OUTPUT ${result} ${result}.sum
    COMMAND ${compile} -fpch-instantiate-templates -Xclang -fno-pch-timestamp -o ${result} -MD -MT ${name}.pch -MF ${result}.d
    COMMAND ${compile} -E -dD | sed s|${PROJECT_SOURCE_DIR}||g | md5sum > ${result}.sum
    DEPFILE ${result}.d
    DEPENDS ${packages}
    COMMENT "Precompiling ${header}"
    VERBATIM)
  add_custom_target(${name} DEPENDS ${result})
endfunction()
precompile(precompiled src/precompiled.h)
precompile(precompiled_tests tests/precompiled.h -DGTEST_HAS_PTHREAD=1)

function(use_precompiled target name)
  add_dependencies(${target} ${name})
  target_compile_options(${target} PRIVATE -include-pch ${PROJECT_BINARY_DIR}/${name}.pch)
endfunction()

# group_sources(result source...): compiles neighbouring sources of a folder as one, since most of the time is spent on
# headers. Therefore names that are private to a source must be unique in its folder.
if(SANITIZE)
  set(group 1)  # shows whether a source relies on what its neighbours include
else()
  set(group 4)
endif()
set(GROUP ${group} CACHE STRING "How many sources are compiled as one; 1 is quicker while a single one changes")
function(group_sources result)
  list(FILTER ARGN EXCLUDE REGEX "/[.]#[^/]*$")  # some editors lock a file with a hidden link beside it
  if(GROUP EQUAL 1)
    set(${result} ${ARGN} PARENT_SCOPE)
    return()
  endif()
  foreach(source ${ARGN})
    cmake_path(GET source PARENT_PATH folder)
    if(NOT folder STREQUAL last_folder OR count EQUAL GROUP)
      string(REPLACE ${PROJECT_SOURCE_DIR} ${PROJECT_BINARY_DIR}/groups group ${source})
      list(APPEND groups ${group})
      set(last_folder ${folder})
      set(count 0)
    endif()
    string(REPLACE ${PROJECT_SOURCE_DIR}/ "" path ${source})  # no regular expression: the path may contain c++
    string(REGEX REPLACE "^(src|tests)/" "" path ${path})
    string(APPEND includes_${group} "#include \"${path}\"\n")
    math(EXPR count "${count} + 1")
  endforeach()
  foreach(group ${groups})
    file(CONFIGURE OUTPUT ${group} CONTENT "${includes_${group}}")
  endforeach()
  set(${result} ${groups} PARENT_SCOPE)
endfunction()

function(folder path)
  cmake_parse_arguments(ARG "" "" "USES" ${ARGN})
  string(REPLACE "/" "_" name ${path})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${path}/*.cpp)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")  # main() belongs to a program, not to its tests
  group_sources(sources ${sources})
  add_library(${name} OBJECT ${sources})
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${ALL_LIBRARIES})
  use_precompiled(${name} precompiled)
  string(REPLACE "/" "_" uses "${ARG_USES}")
  set_property(GLOBAL PROPERTY FOLDER_USES_${name} ${uses})
  set_property(GLOBAL PROPERTY FOLDER_PATH_${name} ${path})
  set_property(GLOBAL APPEND PROPERTY FOLDERS ${name})
endfunction()

function(game_folders)
  cmake_parse_arguments(ARG "" "" "USES" ${ARGN})
  foreach(name ${ARG_UNPARSED_ARGUMENTS})
    folder(${name} USES ${ARG_UNPARSED_ARGUMENTS} ${ARG_USES})
  endforeach()
endfunction()

# link_folders(program folder...): links these folders to a program, with everything that they use, directly or not.
function(link_folders program)
  set(open ${ARGN})
  set(done "")
  while(open)
    list(POP_FRONT open name)
    if(NOT name IN_LIST done)
      list(APPEND done ${name})
      get_property(uses GLOBAL PROPERTY FOLDER_USES_${name})
      list(APPEND open ${uses})
    endif()
  endwhile()
  target_include_directories(${program} PRIVATE ${PROJECT_SOURCE_DIR}/src ${PROJECT_SOURCE_DIR}/tests)
  target_link_libraries(${program} PRIVATE ${done} ${ALL_LIBRARIES})
endfunction()

# Lets tests and benchmarks find the assets, wherever they are started.
add_library(in_project_folder OBJECT ${PROJECT_SOURCE_DIR}/tests/in_project_folder.cpp)
target_compile_definitions(in_project_folder PRIVATE PROJECT_FOLDER="${PROJECT_SOURCE_DIR}")
target_compile_definitions(in_project_folder INTERFACE ASSETS_FOLDER="assets")

add_library(name_stopped_test OBJECT ${PROJECT_SOURCE_DIR}/tests/name_stopped_test.cpp)
target_link_libraries(name_stopped_test PRIVATE GTest::gtest)

# test_program(name path folder): creates <name>_tests from the tests in tests/<path>/, if there are any, and links
# <folder> to it.
function(test_program name path folder)
  file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/${path}/*.cpp)
  if(NOT tests)
    return()
  endif()
  group_sources(tests ${tests})
  add_executable(${name}_tests ${tests})
  link_folders(${name}_tests ${folder})
  use_precompiled(${name}_tests precompiled_tests)
  if(NOT name MATCHES "^engine_|^services$")  # all other tests can play the whole game: tests/game_test.h
    target_link_libraries(${name}_tests PRIVATE game_test content_builder)
  endif()
  target_link_libraries(${name}_tests PRIVATE in_project_folder name_stopped_test GTest::gtest_main)
  if(NOT SANITIZE)
    add_test(NAME ${name} COMMAND ${name}_tests)
    return()
  endif()
  # With sanitizers, tests take minutes. Split into parts, they keep all processors busy to the end, and none is stopped
  # for taking too long (name_stopped_test.cpp). The slowest ones start first: ctest sorts by COST.
  foreach(part RANGE 7)
    add_test(NAME ${name}.${part} COMMAND ${name}_tests)
    set_tests_properties(${name}.${part} PROPERTIES ENVIRONMENT "GTEST_TOTAL_SHARDS=8;GTEST_SHARD_INDEX=${part}")
    if(name MATCHES "^(battle|arena|tutorial|app|monsters|map)$")
      set_tests_properties(${name}.${part} PROPERTIES COST 100)
    endif()
  endforeach()
endfunction()

function(folder_programs)
  get_property(folders GLOBAL PROPERTY FOLDERS)
  foreach(name ${folders})
    get_property(path GLOBAL PROPERTY FOLDER_PATH_${name})
    test_program(${name} ${path} ${name})
  endforeach()
endfunction()

# benchmarks(program folder USES folder): creates a program from bench/<folder>/.
function(benchmarks program folder)
  cmake_parse_arguments(ARG "" "" "USES" ${ARGN})
  file(GLOB benches CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/bench/${folder}/*.cpp)
  list(FILTER benches EXCLUDE REGEX "/[.]#[^/]*$")
  add_executable(${program} ${benches})
  link_folders(${program} ${ARG_USES})
  use_precompiled(${program} precompiled)
  target_link_libraries(${program} PRIVATE in_project_folder benchmark::benchmark_main)
  set_target_properties(${program} PROPERTIES EXCLUDE_FROM_ALL ${SANITIZE})  # or they would measure the sanitizers
endfunction()
