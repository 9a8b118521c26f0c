/// What everybody may know about the running application, and the one thing that rules may ask of it: another scene.
///
/// In the game this is the AppMgr, which also knows the screen and the graphics. Tests of the model use TestApplication.
#pragma once

#include "game/base/Singleton.h"
#include "game/tables/Config.h"
#include "schema/AppEnums.h"
#include "schema/ItemEnums.h"

#include <string>
#include <string_view>
#include <vector>

class Application : public Singleton<Application>
{
public:
	Application() = default;
	virtual ~Application() = default;

	Config ConfigData;

	eSceneType SceneType = eSceneType::None;
	eSceneType BeforeSceneType = eSceneType::None;
	void SetSceneType(eSceneType scene)
	{
		BeforeSceneType = SceneType;
		SceneType = scene;
	}
	/// Starts the change to another scene, unless one is running. Only a developer's scene needs a name.
	virtual void LoadScene(eSceneType scene, const std::string& name = {}) = 0;
	/// Whether a change of scenes is running.
	virtual bool IsLoadingScene() const = 0;
	/// The group in which assets are kept that the current scene loads: they are let go together.
	eResourceLoadType ResType() const;

	// What the title screen learns from the patch server

	eDravixServerType ServerType = eDravixServerType::LIVE;
	std::string BundleVersion; // of the content
	std::string PatchFolder;   // "/live", "/qa", "/review" and so on
	std::string ServerAddr;    // of the gate server
	int ServerPort = 0;
	std::vector<std::string> IgnoreUIList; // classes of screens that must not open at present
	bool IsReview = false;                 // a store is checking this version: everything counts as open
	bool IsQA = false;                     // errors show on the screen
	bool IsDisablePurchase = false;
	bool IsDebugInfo = true;
	bool IsNocheckdUUID = false;

	/// The gate server to connect to: the one that the title screen was told, or else that of the configuration.
	std::string GetServerAddr() const;
	int GetServerPort() const;
	/// The base address of patches and content.
	std::string GetPath() const;
	/// Version 1.0.10 is 1010.
	int GetVersion() const;
	/// The store and the kind of device for which tables and content folders are chosen.
	static constexpr eInAppKind GetStoreType() { return eInAppKind::GALAXY_STORE; }
	static constexpr eBuildTarget GetActiveTarget() { return eBuildTarget::Android; }

private:
	bool UsesOwnServer() const { return !ConfigData._updateBundle && ServerAddr.empty(); }
};

/// Scrambles, and unscrambles, with a repeated key: it hides an address from a casual look and protects nothing.
std::string EncryptDecrypt(std::string_view bytes, std::string_view key);
