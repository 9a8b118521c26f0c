/// How the core of the game and its model get at the content, without knowing where it comes from.
#pragma once

#include "game/core/SceneParts.h"
#include "game/services/ResourceMgr.h"
#include "game/state/GameInfo.h"

/// Scenes are templates: "Lobby" lies at "Scene/Lobby.prefab".
class ContentScenes : public SceneStore
{
public:
	/// Throws when there is no such scene; the open one stays then.
	Task Open(std::string name) override;
	void Keep(const std::string& name, eResourceLoadType group) override;
	void Release(std::initializer_list<eResourceLoadType> groups) override;
	void CloseBundles() override;

private:
	std::shared_ptr<Template> _scene;
};

/// The tables and settings in the bundle "system".
class SystemFiles : public ContentFiles
{
public:
	/// Opens the bundle; without it there are no files.
	Task Prepare();
	std::span<const std::byte> Open(std::string_view name) override;

private:
	std::shared_ptr<const Bundle> _bundle;
};
