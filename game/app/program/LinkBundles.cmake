# Installs the bundles of the patch tree, from the folder `built` into `installed`. The tree offers the packaged bundles again for
# each kind of server, under names that hold their hash, so hard links save three quarters of the room.
file(GLOB_RECURSE bundles RELATIVE "${built}" "${built}/patch/*.bundle")
foreach(bundle IN LISTS bundles)
	get_filename_component(name "${bundle}" NAME)
	set(packaged "$ENV{DESTDIR}${installed}/packaged/Addressables/${name}")
	if(EXISTS "${packaged}")
		file(CREATE_LINK "${packaged}" "$ENV{DESTDIR}${installed}/${bundle}" COPY_ON_ERROR)
		list(APPEND CMAKE_INSTALL_MANIFEST_FILES "${installed}/${bundle}")
	else()
		get_filename_component(folder "${installed}/${bundle}" DIRECTORY)
		file(INSTALL "${built}/${bundle}" DESTINATION "${folder}")
	endif()
endforeach()
