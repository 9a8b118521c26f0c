/// How the rest of the game takes part in a change of scenes. Whoever inherits one of these is found or asked by itself.
#pragma once

#include "engine/scene/World.h"
#include "game/base/Singleton.h"
#include "schema/AppEnums.h"

#include <initializer_list>
#include <string>

/// A component with something to finish before the scene goes: music fades out, effects end, loaded models are let go.
class LeavesScene
{
public:
	virtual void OnLeaveScene(eSceneType next) = 0;

protected:
	~LeavesScene() = default;
};

/// A component that sets up its new scene, such as the manager of the scene's screens. The scene stays covered until all
/// have finished, one after another.
class PreparesScene : public Component
{
public:
	virtual Task Init() = 0;
};

/// The battle that a battle scene loads for itself, after its screens are there. It must end its loading on every way, also
/// on an error: until then the scene stays covered.
class BattleLoading : public Singleton<BattleLoading>
{
public:
	BattleLoading() = default;
	virtual ~BattleLoading() = default;
	virtual void Begin() = 0;
	virtual bool IsLoading() const = 0;
};

/// Where scenes and their assets come from.
class SceneStore : public Singleton<SceneStore>
{
public:
	SceneStore() = default;
	virtual ~SceneStore() = default;

	/// Loads the scene, then puts it in the place of the open one.
	virtual Task Open(std::string name) = 0;
	/// Counts the open scene's own assets among those of the group.
	virtual void Keep(const std::string& name, eResourceLoadType group) = 0;
	/// Lets go of all that was loaded for these groups.
	virtual void Release(std::initializer_list<eResourceLoadType> groups) = 0;
	/// Closes the bundles that are open by name, with all that came from them.
	virtual void CloseBundles() = 0;
};
