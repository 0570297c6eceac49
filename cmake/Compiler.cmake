set(CMAKE_CXX_STANDARD 23)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)
set(CMAKE_RUNTIME_OUTPUT_DIRECTORY ${CMAKE_BINARY_DIR}/bin)

add_compile_options(-Wall -Wextra -Wshadow -Wnon-virtual-dtor -Wno-missing-field-initializers -Werror)
# Line numbers for stack traces; full variable information makes objects several times larger.
set(CMAKE_CXX_FLAGS_DEBUG "-g1")
# GCC 12 sees overlapping copies in `"text" + string` that aren't there.
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1 -DNDEBUG -Wno-restrict")

if(PEBBLO_SANITIZE)
  # Between the checks GCC 12 loses sight of what is initialized.
  add_compile_options(-fsanitize=${PEBBLO_SANITIZE} -fno-sanitize-recover=all -fno-omit-frame-pointer -O1
                      -Wno-maybe-uninitialized)
  add_link_options(-fsanitize=${PEBBLO_SANITIZE})
endif()

find_program(CCACHE ccache)
if(CCACHE)
  set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_COMMAND} -E env
      CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 ${CCACHE})
endif()

find_program(LLD ld.lld)
if(LLD)
  add_link_options(-fuse-ld=lld)
endif()
