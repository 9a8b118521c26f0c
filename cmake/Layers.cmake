# One library for each folder. It sees the folders that it links and those that they pass on: all but their PRIVATE_LINKS.
#
# Includes are written from the root of the project: #include "engine/core/Log.h". There is no include path to
# that root, though. Each library brings a folder in the build tree that holds nothing but a link to its own
# sources, so the include of a folder that is not linked does not compile.

function(dravix_folders)
	foreach(folder IN LISTS ARGN)
		if(EXISTS ${CMAKE_SOURCE_DIR}/${folder}/CMakeLists.txt)
			add_subdirectory(${folder})
		endif()
	endforeach()
endfunction()

function(dravix_target_name out folder)
	string(REPLACE "/" "_" name ${folder})
	set(${out} ${name} PARENT_SCOPE)
endfunction()

# The sources of a folder and its subfolders. A subfolder with a CMakeLists.txt is a target of its own.
function(dravix_sources out folder pattern)
	file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/${pattern})
	file(GLOB_RECURSE lists RELATIVE ${CMAKE_SOURCE_DIR} ${CMAKE_SOURCE_DIR}/${folder}/CMakeLists.txt)
	list(REMOVE_ITEM lists ${folder}/CMakeLists.txt)
	foreach(list IN LISTS lists)
		cmake_path(GET list PARENT_PATH inner)
		file(GLOB_RECURSE others ${CMAKE_SOURCE_DIR}/${inner}/${pattern})
		list(REMOVE_ITEM sources "" ${others})
	endforeach()
	if(CMAKE_UNITY_BUILD)
		# What one file uses for short would mean something else in its neighbours; and a class registers itself only in a source
		# that is compiled, not included.
		foreach(source IN LISTS sources)
			file(STRINGS ${source} reasons REGEX "^using enum|^\t+(FIELDS|OPERATIONS|COMPONENT)\\(" LIMIT_COUNT 1)
			if(reasons)
				set_source_files_properties(${source} PROPERTIES SKIP_UNITY_BUILD_INCLUSION ON)
			endif()
		endforeach()
	endif()
	set(${out} ${sources} PARENT_SCOPE)
endfunction()

# Folders become their targets, everything else stays as it is.
function(dravix_links out)
	set(links)
	foreach(link IN LISTS ARGN)
		if(link MATCHES "^(engine|game|schema|tests)(/|$)")
			dravix_target_name(link ${link})
		endif()
		list(APPEND links ${link})
	endforeach()
	set(${out} ${links} PARENT_SCOPE)
endfunction()

# The standard headers that nearly every file includes are compiled once, for all targets together. Folders whose files all
# include one large header of ours share a second set with it, for it is most of the work in each of them.
function(dravix_precompile target)
	if("${ARGN}" STREQUAL game/state/GameInfo.h)
		# The model. A damaged save or a faulty server may bring any number, and sums of them must not be undefined: they wrap.
		target_compile_options(${target} PRIVATE -fwrapv)
	endif()
	if(NOT DRAVIX_PCH)
		return()
	endif()
	set(headers <algorithm> <array> <cmath> <cstdint> <functional> <map> <memory> <optional> <span> <string> <string_view>
		<unordered_map> <utility> <variant> <vector>)
	if(ARGN)
		get_property(first GLOBAL PROPERTY precompiled_${ARGN})	# of these folders; it compiles the set
		if(first)
			target_precompile_headers(${target} REUSE_FROM ${first})
		else()
			target_precompile_headers(${target} PRIVATE ${headers} "\"${ARGN}\"")
			set_property(GLOBAL PROPERTY precompiled_${ARGN} ${target})
		endif()
		return()
	endif()
	if(NOT TARGET precompiled)
		file(CONFIGURE OUTPUT ${CMAKE_BINARY_DIR}/precompiled.cpp CONTENT "")
		add_library(precompiled OBJECT ${CMAKE_BINARY_DIR}/precompiled.cpp)
		target_precompile_headers(precompiled PRIVATE ${headers})
	endif()
	target_precompile_headers(${target} REUSE_FROM precompiled)
endfunction()

# One source file for each folder with headers, which registers their classes. Compiled in every file that includes a class,
# its tables would be most of the work there.
function(dravix_class_sources out folder)
	dravix_sources(headers ${folder} *.h)
	list(TRANSFORM headers REPLACE "/[^/]*$" "" OUTPUT_VARIABLE places)
	list(REMOVE_DUPLICATES places)
	set(sources)
	foreach(place IN LISTS places)
		file(GLOB own ${place}/*.h)
		file(RELATIVE_PATH inner ${CMAKE_SOURCE_DIR} ${place})
		set(source ${CMAKE_BINARY_DIR}/classes/${inner}/Classes.cpp)
		add_custom_command(OUTPUT ${source} DEPENDS ${own} ${CMAKE_SOURCE_DIR}/cmake/Classes.cmake COMMENT "Listing the classes of ${inner}"
			COMMAND ${CMAKE_COMMAND} -DROOT=${CMAKE_SOURCE_DIR} "-DHEADERS=${own}" -DOUTPUT=${source}
				-P ${CMAKE_SOURCE_DIR}/cmake/Classes.cmake VERBATIM)
		list(APPEND sources ${source})
	endforeach()
	set(${out} ${sources} PARENT_SCOPE)
endfunction()

# dravix_library(engine/scene LINKS engine/core [PRIVATE_LINKS pugixml] [SOURCES extra generated files] [PRECOMPILED header])
function(dravix_library folder)
	cmake_parse_arguments(ARG "" "PRECOMPILED" "LINKS;PRIVATE_LINKS;SOURCES" ${ARGN})
	dravix_target_name(target ${folder})
	dravix_sources(sources ${folder} *.cpp)
	set(view ${CMAKE_BINARY_DIR}/views/${target})
	cmake_path(GET folder PARENT_PATH parent)
	file(MAKE_DIRECTORY ${view}/${parent})
	if(NOT EXISTS ${view}/${folder})
		file(CREATE_LINK ${CMAKE_SOURCE_DIR}/${folder} ${view}/${folder} SYMBOLIC)
	endif()
	dravix_links(links ${ARG_LINKS})
	dravix_links(private_links ${ARG_PRIVATE_LINKS})
	if(sources OR ARG_SOURCES)
		add_library(${target} STATIC ${sources} ${ARG_SOURCES})
		if(folder IN_LIST DRAVIX_ENGINE_COMPONENTS OR folder IN_LIST DRAVIX_GAME_COMPONENTS)
			dravix_class_sources(classes ${folder})
			target_sources(${target} PRIVATE ${classes})
			# Components are found by class name, not by include: a program gets every object file, although nothing names it.
			target_link_libraries(${target} INTERFACE "$<FILTER:$<TARGET_OBJECTS:${target}>,EXCLUDE,cmake_pch>")
		endif()
		target_include_directories(${target} PUBLIC ${view})
		target_link_libraries(${target} PUBLIC ${links} PRIVATE ${private_links})
		dravix_precompile(${target} ${ARG_PRECOMPILED})
	else()
		add_library(${target} INTERFACE)
		target_include_directories(${target} INTERFACE ${view})
		target_link_libraries(${target} INTERFACE ${links})
	endif()
endfunction()

# Every library with components that exists, for whoever loads the game's templates.
function(dravix_link_components target)
	foreach(folder IN LISTS DRAVIX_ENGINE_COMPONENTS DRAVIX_GAME_COMPONENTS)
		if(EXISTS ${CMAKE_SOURCE_DIR}/${folder}/CMakeLists.txt)
			dravix_target_name(library ${folder})
			target_link_libraries(${target} PRIVATE ${library})
		endif()
	endforeach()
endfunction()

# One test program for each folder of tests/:
# dravix_tests(engine/core [LINKS more libraries] [COMPONENTS for all libraries that have some | PLAYER] [SHARDS 8])
# PLAYER is the whole game with its content, and tests/support/game to play it. Starting it takes longer than many a test, so such
# tests share SHARDS processes, 4 if nothing is said. All others have a process each.
function(dravix_tests folder)
	cmake_parse_arguments(ARG "COMPONENTS;PLAYER" "SHARDS" "LINKS" ${ARGN})
	dravix_sources(sources tests/${folder} *.cpp)
	dravix_target_name(target tests/${folder})
	add_executable(${target} ${sources})
	dravix_target_name(library ${folder})
	dravix_links(links ${ARG_LINKS})
	if(TARGET ${library})
		list(APPEND links ${library})
	endif()
	if(folder MATCHES "^game/" AND NOT folder MATCHES "^game/(tables|protocol|content)$")
		list(APPEND links tests_support_model)
	endif()
	target_link_libraries(${target} PRIVATE ${links} tests_support)
	if(ARG_PLAYER)
		target_link_libraries(${target} PRIVATE tests_support_game)
		add_dependencies(${target} content)
	endif()
	if(CMAKE_CXX_COMPILER_ID STREQUAL "GNU")
		target_compile_options(${target} PRIVATE -Wno-maybe-uninitialized)	# a false alarm about strings in braced records
		if(ARG_PLAYER AND DRAVIX_SANITIZE)
			# These files only tap and read. Checking each of their own pointers in place is two fifths of their compile time;
			# the game's libraries keep all checks.
			target_compile_options(${target} PRIVATE -fno-sanitize=null,alignment,object-size,pointer-overflow
				--param=asan-instrumentation-with-call-threshold=0)
		endif()
	endif()
	if(ARG_COMPONENTS OR ARG_PLAYER)
		dravix_link_components(${target})
	endif()
	target_compile_definitions(${target} PRIVATE DRAVIX_SOURCE_DIR="${CMAKE_SOURCE_DIR}" DRAVIX_BUILD_DIR="${CMAKE_BINARY_DIR}")
	if(ARG_PLAYER)
		dravix_precompile(${target} tests/support/game/Precompiled.h)
	else()
		dravix_precompile(${target} gtest/gtest.h)
	endif()
	if(ARG_PLAYER AND NOT ARG_SHARDS)
		set(ARG_SHARDS 4)
	endif()
	# Without a display the tests that draw skip themselves, so that leaks can be looked for in all of this run.
	if(ARG_SHARDS)
		dravix_shards(${target} ${ARG_SHARDS} $<TARGET_FILE:${target}>)
		return()
	endif()
	gtest_discover_tests(${target} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 300
		PROPERTIES TIMEOUT 600 ENVIRONMENT_MODIFICATION "DISPLAY=unset:")
endfunction()

# Splits the tests that a command runs over so many processes, name_1 and so on.
function(dravix_shards name count)
	foreach(number RANGE 1 ${count})
		math(EXPR index "${number} - 1")
		add_test(NAME ${name}_${number} WORKING_DIRECTORY ${CMAKE_SOURCE_DIR} COMMAND ${ARGN})
		# They take longest, so they start first: else everybody waits for the last one.
		set_tests_properties(${name}_${number} PROPERTIES TIMEOUT 900 COST 50 ENVIRONMENT_MODIFICATION "DISPLAY=unset:"
			ENVIRONMENT "GTEST_TOTAL_SHARDS=${count};GTEST_SHARD_INDEX=${index};GTEST_BRIEF=1")
	endforeach()
endfunction()

# Runs some tests of a folder once more, on a display of their own, where they draw. SHARDS splits them over so many processes.
# dravix_drawing_tests(game/ui/summon "SummonPictures.*" [NAME other_name] [SHARDS 4])
function(dravix_drawing_tests folder filter)
	cmake_parse_arguments(ARG "" "NAME;SHARDS" "" ${ARGN})
	dravix_target_name(name ${folder})
	if(NOT ARG_NAME)
		set(ARG_NAME ${name}_pictures)
	endif()
	if(NOT ARG_SHARDS)
		set(ARG_SHARDS 1)
	endif()
	dravix_shards(${ARG_NAME} ${ARG_SHARDS} ${CMAKE_SOURCE_DIR}/tools/draw $<TARGET_FILE:tests_${name}> --gtest_filter=${filter})
endfunction()

# One benchmark program for each folder of bench/, built on request: cmake --build --preset release --target benchmarks
function(dravix_bench folder)
	cmake_parse_arguments(ARG "COMPONENTS" "" "LINKS" ${ARGN})
	dravix_sources(sources bench/${folder} *.cpp)
	dravix_target_name(target bench/${folder})
	add_executable(${target} EXCLUDE_FROM_ALL ${sources})
	set_target_properties(${target} PROPERTIES UNITY_BUILD OFF)	# each file stands alone, with names of its own
	dravix_links(links ${ARG_LINKS})
	target_link_libraries(${target} PRIVATE ${links} benchmark::benchmark_main)
	# Fully optimised, GCC 12 takes strings in braced records for uninitialised.
	target_compile_options(${target} PRIVATE $<$<CXX_COMPILER_ID:GNU>:-Wno-maybe-uninitialized>)
	if(ARG_COMPONENTS)
		dravix_link_components(${target})
	endif()
	target_compile_definitions(${target} PRIVATE DRAVIX_SOURCE_DIR="${CMAKE_SOURCE_DIR}" DRAVIX_BUILD_DIR="${CMAKE_BINARY_DIR}")
	add_dependencies(benchmarks ${target})
endfunction()
