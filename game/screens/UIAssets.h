/// Templates of screens and of their parts, downloaded or built in: the title has to show screens before anything has been
/// downloaded.
#pragma once

#include "engine/render/Texture.h"
#include "engine/scene/Template.h"
#include "engine/task/Task.h"
#include "schema/AppEnums.h"

#include <memory>
#include <string>

/// By address, "UI/Prefab/Unit/BackHomeUnit" for the file UI/Prefab/Unit/BackHomeUnit.prefab. None when there is no such
/// template.
TaskOf<std::shared_ptr<const Template>> LoadUITemplate(std::string address, eResourceLoadType group);
/// At once. None, and one line in the log, when it cannot be made.
Object* CreateUIObject(const std::string& address, eResourceLoadType group, Object& parent);
/// Into the load group of the open scene. Null for an empty address; a missing texture is a logged error.
TexturePtr LoadTexture(std::string_view address);
/// Below the parent, at its own place and still switched off; only how it is turned is up to the template. Its name is that
/// of the file.
Object& BuildHidden(const Template& from, const std::string& address, Object& parent);
