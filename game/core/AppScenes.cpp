// How the AppMgr changes scenes, and what it does when the game rests, comes back or ends.
#include "game/core/AppMgr.h"

#include "engine/core/Log.h"
#include "engine/task/Fault.h"
#include "game/base/FLocalizeString.h"
#include "game/base/FSaveData.h"
#include "game/base/Session.h"
#include "game/core/LocalPushNotiManager.h"
#include "game/core/SceneParts.h"
#include "game/ports/ScreenPort.h"

using enum eResourceLoadType;

/// Covers the screen while scenes change. However the change ends, the player can go on afterwards.
class AppMgr::Cover
{
public:
	Cover(AppMgr& app, eSceneType scene) : _app(app), _toTitle(scene == eSceneType::Title) {}
	~Cover()
	{
		_app._isLoadingScene = false;
		if (!_toTitle)
			Screens().HideSceneChange();
		Screens().HideBlock();
	}

	/// Gives the seconds until nothing of the old scene shows any more.
	float Show(eSceneType scene)
	{
		if (!_toTitle)
			return Screens().ShowSceneChange(scene == eSceneType::Stage ? Session::Instance().NextBattle() : eBattleType());
		Screens().ShowBlock(eBlockType::Black);
		return 0;
	}

private:
	AppMgr& _app;
	bool _toTitle;
};

static Task LoadTitleAfter(TaskHandle change)
{
	co_await change;
	if (AppMgr& app = AppMgr::Instance(); app.SceneType != eSceneType::Title)
		app.LoadScene(eSceneType::Title);
}

static std::string NameOf(eSceneType scene)
{
	switch (scene)
	{
	case eSceneType::Lobby:
		return "Lobby";
	case eSceneType::Stage:
		return "GameScene";
	case eSceneType::VisualNovel:
		return "VisualNovelScene";
	case eSceneType::None:
	case eSceneType::Title: // the AppMgr knows which one
	case eSceneType::Training:
	case eSceneType::TestUI:
		break;
	}
	throw std::invalid_argument(EnumText(scene) + " has no scene of its own, so name one.");
}

void AppMgr::LoadScene(eSceneType scene, const std::string& name)
{
	if (_isLoadingScene)
	{
		// The session has ended while a scene was loading. Dropping this would leave the player there without an account.
		if (scene == eSceneType::Title && _change.IsRunning())
			StartTask(LoadTitleAfter(_change));
		return;
	}
	const std::string opened = scene == eSceneType::Title ? TitleScene : name.empty() ? NameOf(scene) : name;
	_isLoadingScene = true;
	_change = StartTask(Load(scene, opened));
}

Task AppMgr::Load(eSceneType scene, std::string name)
{
	std::exception_ptr error;
	{
		Cover cover(*this, scene);
		try
		{
			TellLeaving(scene);
			SetMultiTouch(false);
			const float seconds = cover.Show(scene);
			// A paused game has to get out of its scene, too.
			if (GetWorld().TimeScale() > 0)
				co_await Seconds(seconds);
			else
				co_await NextFrame();
			co_await ChangeScene(scene, name);
		}
		catch (...)
		{
			error = std::current_exception();
		}
	}
	if (error)
		Recover(scene, error);
	else
		Log::Info("Scene: " + name);
}

/// What one of them cannot finish must not keep the player in the old scene.
void AppMgr::TellLeaving(eSceneType next)
{
	for (LeavesScene* part : GetWorld().FindAll<LeavesScene>())
	{
		try
		{
			part->OnLeaveScene(next);
		}
		catch (...)
		{
			LogFault("Leaving the scene", this, std::current_exception());
		}
	}
}

Task AppMgr::ChangeScene(eSceneType scene, std::string name)
{
	SetSceneType(scene);
	co_await SceneStore::Instance().Open(name);
	ApplyPostprecessingWithAllCamera(); // the new scene brings its own cameras
	if (scene == eSceneType::Title)
		co_await ReleaseAssets();
	else
	{
		SceneStore::Instance().Release({ Lobby, Game, VN });
		SceneStore::Instance().Keep(name, ResType());
	}
	co_await NextFrame();
	co_await PrepareScene();

	if (scene == eSceneType::Title || scene == eSceneType::Stage)
		Session::Instance().ResetLobbyOpenUI();
	if (scene == eSceneType::Stage)
	{
		BattleLoading::Instance().Begin();
		co_await Until([] { return !BattleLoading::Instance().IsLoading(); });
	}
}

Task AppMgr::PrepareScene()
{
	std::vector<Ref<PreparesScene>> parts;
	for (PreparesScene* part : GetWorld().FindAll<PreparesScene>())
		parts.emplace_back(part);
	// Each runs as a task of its own, so that it ends with its component should that be destroyed.
	for (const Ref<PreparesScene>& part : parts)
		if (part && co_await part->StartTask(part->Init()) == eTaskEnd::Failed)
			throw std::runtime_error("A part of the new scene could not start.");
}

/// Back to the title, which needs nothing that could be missing. The player is asked first, so that an error that repeats
/// itself does not turn in circles.
void AppMgr::Recover(eSceneType scene, const std::exception_ptr& error)
{
	LogFault("The change to the scene " + EnumText(scene), this, error);
	Screens().ShowSystemConfirm(
		FLocalizeString::Instance().GetText("Msg_Network_Unstable"), [] { Session::Instance().MoveToTitle(); });
}

Task AppMgr::ReleaseAssets()
{
	SceneStore::Instance().CloseBundles();
	SceneStore::Instance().Release({ Lobby, Game, VN, Any });
	co_await NextFrame();
}

// Rest and end -------------------------------------------------------------------------------------------------------

void AppMgr::OnAppPause(bool paused)
{
	if (SceneType >= eSceneType::Lobby)
		paused ? OnRest() : OnResume();
	if (paused)
		FSaveData::Instance().Save();
}

void AppMgr::OnRest()
{
	_checkTime = GetHost().GetClock().UtcNow();
	SaveNotiList();
	LocalPushNotiManager::Instance().OnRest();
}

void AppMgr::OnResume()
{
	LocalPushNotiManager::Instance().OnResume();
	if (!ConfigData._network)
		return;
	const DateTime now = GetHost().GetClock().UtcNow();
	// A minimised game runs on and answers its server, so only a lost line ends the play.
	if (_checkTime.IsSet() && (now - _checkTime).TotalSeconds() >= ConfigData._disconnectWaitTime &&
		!Session::Instance().IsConnected())
	{
		_checkTime = now;
		Screens().ShowSystemConfirm(FLocalizeString::Instance().GetText("Msg_Network_Unstable"), [&world = GetWorld()] {
			world.SetTimeScale(1);
			Session::Instance().MoveToTitle();
		});
	}
}

void AppMgr::SaveNotiList() { Session::Instance().SaveAccount(); }

void AppMgr::OnAppQuit()
{
	RemoveEvent_ErrorMessageEvent();
	SaveNotiList(); // a window may close without having rested before
	Session::Instance().Disconnect();
	FSaveData::Instance().Store().KeepCopy(); // saves first
	MonoSingleton::OnAppQuit();
}
