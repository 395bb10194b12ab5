# cmake --install build --prefix FOLDER installs the game where desktops look for programs. Whatever isn't built or
# published yet is built and published first, as in ./play.

install(CODE "
  set(build \"${PROJECT_BINARY_DIR}\")
  set(source \"${PROJECT_SOURCE_DIR}\")
")
install(CODE [==[
  # With sudo, this still builds as the user who called it. Otherwise they couldn't change these files later.
  function(run)
    if(DEFINED ENV{SUDO_USER})
      set(as_user sudo -u "$ENV{SUDO_USER}")
    endif()
    execute_process(COMMAND ${as_user} ${ARGN} COMMAND_ERROR_IS_FATAL ANY)
  endfunction()
  file(REMOVE "${build}/install_manifest.txt")  # may still belong to root
  run("${CMAKE_COMMAND}" --build "${build}" --target duskmere paint_icon)
  foreach(pixels 64 128 256)
    set(folder "${build}/desktop/icons/hicolor/${pixels}x${pixels}/apps")
    run("${CMAKE_COMMAND}" -E make_directory "${folder}")
    run("${build}/paint_icon" ${pixels} "${folder}/duskmere.png")
  endforeach()
  # The desktop entry contains the whole path, in which some characters have to be escaped.
  get_filename_component(program "${CMAKE_INSTALL_PREFIX}/bin/duskmere" ABSOLUTE)
  string(REPLACE "%" "%%" program "${program}")
  string(REGEX REPLACE [=[["`$]]=] [=[\\\\\0]=] program "${program}")
  configure_file("${source}/tools/desktop/duskmere.desktop.in" "${build}/desktop/duskmere.desktop" @ONLY)
]==])
install(CODE "set(CMAKE_INSTALL_DO_STRIP ON)")  # debug information makes the program five times as large
install(TARGETS duskmere RUNTIME DESTINATION bin)
install(DIRECTORY assets DESTINATION share/games/duskmere REGEX "/assets/content$" EXCLUDE PATTERN README.md EXCLUDE)
install(DIRECTORY ${PROJECT_BINARY_DIR}/content ${PROJECT_BINARY_DIR}/fonts DESTINATION share/games/duskmere)
install(DIRECTORY ${PROJECT_BINARY_DIR}/desktop/icons DESTINATION share)
install(FILES ${PROJECT_BINARY_DIR}/desktop/duskmere.desktop DESTINATION share/applications)
install(FILES tools/desktop/local.duskmere.game.metainfo.xml DESTINATION share/metainfo)
