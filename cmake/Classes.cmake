# Writes the source file that registers the classes which the headers of one folder declare: see engine/scene/Class.h.
# cmake -DROOT=<the project> -DHEADERS=<files> -DOUTPUT=<file> -P Classes.cmake
set(enter_FIELDS Fields)
set(enter_OPERATIONS Operations)
set(enter_COMPONENT Name)

foreach(path IN LISTS HEADERS)
	file(READ ${path} text)
	file(RELATIVE_PATH header ${ROOT} ${path})
	string(REGEX MATCHALL "\n\t(FIELDS|OPERATIONS|COMPONENT)\\([ \t\n]*[A-Za-z0-9_]+" declarations "${text}")
	if(declarations)
		string(APPEND includes "#include \"${header}\"\n")
	endif()
	foreach(declaration IN LISTS declarations)
		string(REGEX MATCH "([A-Z]+)\\([ \t\n]*(.+)" matched "${declaration}")
		string(APPEND entries "\tClassRegistration(&ClassRegistration::${enter_${CMAKE_MATCH_1}}<${CMAKE_MATCH_2}>),\n")
	endforeach()
endforeach()

if(entries)
	set(entries "\nstatic const ClassRegistration registered[] = {\n${entries}};\n")
endif()
file(WRITE ${OUTPUT}.new "// Made by cmake/Classes.cmake.\n${includes}${entries}")
file(COPY_FILE ${OUTPUT}.new ${OUTPUT} ONLY_IF_DIFFERENT)
