# With CMAKE_UNITY_BUILD, which the scripts ask for, up to eight sources of a folder are compiled as one: reading the headers
# is most of the work. A new file changes the bunches of its own folder only.
function(join_sources)
  foreach(target ${ARGN})
    set_target_properties(${target} PROPERTIES UNITY_BUILD_MODE GROUP)
    get_target_property(sources ${target} SOURCES)
    foreach(source ${sources})
      get_filename_component(folder ${source} DIRECTORY)
      file(RELATIVE_PATH folder ${CMAKE_SOURCE_DIR} ${folder})
      string(MAKE_C_IDENTIFIER ${folder} folder)
      string(REGEX REPLACE "^src_[a-z]+_spare$" "src_spare" folder ${folder})  # few in each theme
      math(EXPR bunch "0${count_${folder}} / 8")
      math(EXPR count_${folder} "0${count_${folder}} + 1")
      set_source_files_properties(${source} PROPERTIES UNITY_GROUP ${folder}_${bunch})
    endforeach()
  endforeach()
endfunction()
