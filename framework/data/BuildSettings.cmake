# Keys and addresses that a build fixes, as constants for the framework and the game:
# content/settings/build.json becomes "BuildSettings.h" with one name each in namespace BuildSettings.
set(settings_file ${PROJECT_SOURCE_DIR}/content/settings/build.json)
set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${settings_file})
file(READ ${settings_file} settings)
string(JSON settings_count LENGTH "${settings}")
math(EXPR settings_last "${settings_count} - 1")
set(constants "")
foreach(index RANGE ${settings_last})
  string(JSON name MEMBER "${settings}" ${index})
  string(JSON value GET "${settings}" ${name})
  string(APPEND constants "inline constexpr char ${name}[] = R\"~(${value})~\";\n")
endforeach()
file(CONFIGURE OUTPUT ${PROJECT_BINARY_DIR}/include/framework_data/BuildSettings.h
  CONTENT "#pragma once\n\nnamespace BuildSettings {\n@constants@}\n" @ONLY)
