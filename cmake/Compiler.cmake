# Compiler settings that every target shares.
set(CMAKE_CXX_STANDARD 20)
set(CMAKE_CXX_STANDARD_REQUIRED ON)
set(CMAKE_CXX_EXTENSIONS OFF)
set(CMAKE_EXPORT_COMPILE_COMMANDS ON)

# Failed tests and debuggers name files from the project's root, also where the cache knows them from another clone.
add_compile_options(-ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)

option(DRAVIX_SANITIZE "Build with the address and undefined-behaviour sanitizers" OFF)
option(DRAVIX_SANITIZE_THREADS "Build with the thread sanitizer" OFF)
option(DRAVIX_PCH "Use precompiled headers" ON)
set(CMAKE_PCH_WARN_INVALID OFF)	# where a library's own settings do not fit them, the headers are read as usual
add_compile_options(-pthread)	# some libraries ask for it, and one precompiled header serves all

# Results are single precision in the written order: the battle must come out the same on every machine.
add_compile_options(-ffp-contract=off -Wall -Wextra -Wpedantic -Werror -Wno-invalid-offsetof -Wno-missing-field-initializers)
if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
	add_compile_options(-fno-semantic-interposition)
	# With full optimisation GCC 12 reports faults in inlined library code that are none; the check build still looks.
	add_compile_options($<$<CONFIG:Release>:-Wno-array-bounds> $<$<AND:$<CONFIG:Release>,$<COMPILE_LANGUAGE:CXX>>:-Wno-use-after-free>)
endif()

# Whoever builds everything at once (./play, ./check) compiles eight files of a folder together, in less than half the time:
# what they include is read once. So no two files of a folder may use one name for something of their own.
if(CMAKE_UNITY_BUILD)
	add_compile_options($<$<COMPILE_LANGUAGE:CXX>:-Wno-subobject-linkage>)	# it takes the files for headers
endif()

if(DRAVIX_SANITIZE)
	# With the sanitizers' code in between, the compiler takes sound library code for uninitialised.
	add_compile_options(-fsanitize=address,undefined -fno-sanitize-recover=undefined -fno-omit-frame-pointer -Wno-maybe-uninitialized)
	add_link_options(-fsanitize=address,undefined)
	add_link_options(-no-pie)	# every test is a process, and would begin by relocating millions of the sanitizers' pointers
	add_compile_definitions(_GLIBCXX_ASSERTIONS)
endif()

if(DRAVIX_SANITIZE_THREADS)
	# False alarms again; the other builds keep the warnings.
	add_compile_options(-fsanitize=thread -fno-omit-frame-pointer -Wno-error)
	add_link_options(-fsanitize=thread)
endif()

find_program(CCACHE ccache)
if(CCACHE)
	set(launcher ${CMAKE_COMMAND} -E env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/cmake/ccache.sh)
	set(CMAKE_C_COMPILER_LAUNCHER ${launcher})
	set(CMAKE_CXX_COMPILER_LAUNCHER ${launcher})
endif()

find_program(MOLD mold)
if(CMAKE_BUILD_TYPE STREQUAL "Release")
	# What players run reads files and messages from outside.
	add_compile_options(-fstack-protector-strong -U_FORTIFY_SOURCE -D_FORTIFY_SOURCE=2)
	add_link_options(-Wl,-z,relro,-z,now)
elseif(MOLD)
	# It links several times faster than the system's linker.
	# With RELRO its version 1.10 sometimes protects a page that does not exist, and the program cannot start.
	add_link_options(-fuse-ld=mold -Wl,-z,norelro)
endif()

if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
	# False alarms about library code again, where texts are joined.
	add_compile_options($<$<CONFIG:Release>:-Wno-restrict> $<$<CONFIG:Release>:-Wno-stringop-overflow>)
endif()
