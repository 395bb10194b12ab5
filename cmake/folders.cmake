# Every folder under src/ is one library; tests/<folder>/ holds its test program.
#
#   folder(core USES data content)   declares src/core, library "core", tests "core_tests"
#   folder_programs()                once, after all folders: makes the test programs
#
# Folders are object libraries: everything that registers itself by name is always linked in,
# and two folders may use each other. A program links its folder and all that it reaches.

set(ALL_LIBRARIES PkgConfig::SDL2 PkgConfig::SDL2_IMAGE PkgConfig::GLYPHS PkgConfig::CRYPTO PkgConfig::CURL
    PkgConfig::SQLITE nlohmann_json::nlohmann_json Threads::Threads)

function(folder path)
  cmake_parse_arguments(ARG "" "" "USES" ${ARGN})
  string(REPLACE "/" "_" name ${path})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/src/${path}/*.cpp ${PROJECT_SOURCE_DIR}/src/${path}/*.h)
  list(FILTER sources EXCLUDE REGEX "/main\\.cpp$")  # that of a program, not of its tests
  add_library(${name} OBJECT ${sources})
  set_target_properties(${name} PROPERTIES LINKER_LANGUAGE CXX)
  target_include_directories(${name} PUBLIC ${PROJECT_SOURCE_DIR}/src)
  target_link_libraries(${name} PUBLIC ${ALL_LIBRARIES})
  string(REPLACE "/" "_" uses "${ARG_USES}")
  set_property(GLOBAL PROPERTY FOLDER_USES_${name} ${uses})
  set_property(GLOBAL PROPERTY FOLDER_PATH_${name} ${path})
  set_property(GLOBAL APPEND PROPERTY FOLDERS ${name})
endfunction()

# link_folders(program folder...): links the folders and everything they use, directly or not.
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

function(folder_programs)
  get_property(folders GLOBAL PROPERTY FOLDERS)
  foreach(name ${folders})
    get_property(path GLOBAL PROPERTY FOLDER_PATH_${name})
    file(GLOB_RECURSE tests CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/tests/${path}/*.cpp)
    if(tests)
      add_executable(${name}_tests ${tests})
      if(name MATCHES "^engine_|^services$")
        link_folders(${name}_tests ${name})
      else()  # these can play the whole game: tests/game_test.h
        link_folders(${name}_tests ${name} devtools)
        target_link_libraries(${name}_tests PRIVATE game_test content_builder)
      endif()
      target_link_libraries(${name}_tests PRIVATE GTest::gtest_main)
      target_compile_definitions(${name}_tests PRIVATE ASSETS_FOLDER="${PROJECT_SOURCE_DIR}/assets")
      add_test(NAME ${name} COMMAND ${name}_tests)
    endif()
  endforeach()
endfunction()

# benchmarks(program folder USES folder): makes a program of bench/<folder>/.
function(benchmarks program folder)
  cmake_parse_arguments(ARG "" "" "USES" ${ARGN})
  file(GLOB benches CONFIGURE_DEPENDS ${PROJECT_SOURCE_DIR}/bench/${folder}/*.cpp)
  add_executable(${program} ${benches})
  link_folders(${program} ${ARG_USES})
  target_link_libraries(${program} PRIVATE benchmark::benchmark_main)
  target_compile_definitions(${program} PRIVATE ASSETS_FOLDER="${PROJECT_SOURCE_DIR}/assets")
endfunction()
