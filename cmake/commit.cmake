# cmake -D SOURCE=FOLDER -D FILE=FILE -P commit.cmake: writes the commit of the folder into the file, as a C++ text.

# Naming the folder .git keeps Git from looking for a repository around the folder.
execute_process(
  COMMAND git --git-dir=${SOURCE}/.git rev-parse --short HEAD
  OUTPUT_VARIABLE commit OUTPUT_STRIP_TRAILING_WHITESPACE ERROR_QUIET)
file(CONFIGURE OUTPUT ${FILE} CONTENT "\"${commit}\"\n")
