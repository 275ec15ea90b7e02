# What every translation unit is compiled and linked with.

if(NOT CMAKE_BUILD_TYPE)
  set(CMAKE_BUILD_TYPE Release)
endif()
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -g1")
set(CMAKE_CXX_FLAGS_DEBUG "-O0 -g")

# Client and server of one build must agree to the bit: no contraction, no fast-math.
add_compile_options(-Wall -Wextra -Wno-missing-field-initializers -ffp-contract=off -fno-omit-frame-pointer)
# Some libraries ask for it, and precompiled headers serve only files with the same options.
add_compile_options(-pthread)
if(STRICT)
  add_compile_options(-Werror)
endif()
if(SANITIZE)
  # The sanitizers' own code makes the compiler see uninitialised values where there are none.
  add_compile_options(-O1 -fsanitize=address,undefined -fno-sanitize-recover=undefined -Wno-maybe-uninitialized)
  add_link_options(-fsanitize=address,undefined)
endif()

# Eight source files of a target are compiled as one, which halves the processor time: most of it goes into templates and
# inline code that they share. Builds for those who work on the code compile each file alone, so that a change costs less.
# So does the one with sanitizers, by which CI finds the file that lives on its neighbours' includes.
if(NOT QUICK AND NOT SANITIZE AND NOT CMAKE_BUILD_TYPE STREQUAL Debug)
  set(CMAKE_UNITY_BUILD ON)
  add_compile_options(-Wno-subobject-linkage)  # takes an included source file for a header
endif()

find_program(MOLD mold)
if(MOLD)
  add_link_options(-fuse-ld=mold)
endif()

# Each compiler waits for one of the user's slots, so that several builds at once do not exhaust the memory. It does so
# before ccache reads the source: one that was edited meanwhile would be kept as the result of its former text.
set(CMAKE_CXX_COMPILER_LAUNCHER ${CMAKE_SOURCE_DIR}/tools/compiler-slot)
# ccache works across checkouts (paths below the source folder count as relative) and with precompiled headers.
find_program(CCACHE ccache)
if(CCACHE)
  list(APPEND CMAKE_CXX_COMPILER_LAUNCHER env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1 CCACHE_INODECACHE=1
       CCACHE_SLOPPINESS=pch_defines,time_macros ${CCACHE})
endif()

# No more compilers at once than the free memory holds, or the machine would only swap: one takes 400 to 700 MB.
cmake_host_system_information(RESULT free_memory QUERY AVAILABLE_PHYSICAL_MEMORY)
math(EXPR compilers "${free_memory} / 800 + 1")
set_property(GLOBAL PROPERTY JOB_POOLS compilers=${compilers})
set(CMAKE_JOB_POOL_COMPILE compilers)

find_package(Threads REQUIRED)
find_package(GTest REQUIRED)
find_package(PkgConfig REQUIRED)
