#include "game/title/TitlePatch.h"

#include "engine/animation/Animation.h"
#include "engine/asset/Assets.h"
#include "engine/core/Log.h"
#include "engine/render/Renderer.h"
#include "game/base/FSaveData.h"
#include "game/core/AppMgr.h"
#include "game/screens/CommonUIManager.h"
#include "game/screens/Widgets.h"
#include "game/services/AnalyticsManager.h"
#include "game/services/AnalyticsService.h"
#include "game/services/ContentPorts.h"
#include "game/services/GameContent.h"
#include "game/services/SoundManager.h"
#include "game/state/Connection.h"
#include "game/title/DownloadMilestones.h"
#include "game/title/DownloadProgress.h"
#include "game/title/TitleLogin.h"
#include "game/title/TitleUIManager.h"
#include "game/title/UILawPopup.h"
#include "game/ui/story/ScenarioMgr.h"

/// What the player reads about it.
static const std::string& TextOf(eDownloadFault fault) { return Text("Msg_Patch_" + std::string(EnumName(fault))); }

static void LogOnce(eAnalyticsLogEvent event) { AnalyticsManager::Instance().LogEvent(event, {}, true); }

// Data ---------------------------------------------------------------------------------------------------------------

Task TitlePatch::ReadContent()
{
	_title.SetTitleState(eTitleStateType::LatestDataCheck);
	co_await _title.ShowTitle();
	const bool isStarted = co_await AddressableMgr::Instance().InitAsync();
	if (!isStarted)
	{
		_title.PlaySound(eTitleSoundType::UI_OPEN);
		CommonUIManager::Instance().ShowSystemQuit(Text("Msg_Title_ContentMissing") + "\nAddressables Initialize Failed");
		_title.SetTitleState(eTitleStateType::Quit);
		co_return;
	}
	_title.Popup().ShowLoadingLabel(Text("Title_Connecting"));
	bool isComplete = false;
	try
	{
		isComplete = co_await LoadData();
	}
	catch (const std::exception& error)
	{
		Log::Warning(std::string("Loading tables and texts: ") + error.what());
	}
	_title.Popup().HideLoadingLabel();
	if (isComplete)
	{
		Connection::Instance().DropRequests(); // of the play before this one
		co_return GoOn();
	}
	CommonUIManager::Instance().ShowSystemConfirm(WhyNoData(), [this] {
		CommonUIManager::Instance().HideBlock();
		_title.StartTask(ReadContent());
	});
}

const std::string& TitlePatch::WhyNoData() const
{
	const ResourceMgr& resources = ResourceMgr::Instance();
	if (const eDownloadFault fault = resources.BundleFault();
		fault != eDownloadFault::None && fault != eDownloadFault::NoConnection)
		return TextOf(fault);
	const Config& config = AppMgr::Instance().ConfigData;
	if ((resources.HasManifest() && !config._updateBundle) || config._patchServerAddr.starts_with("file:"))
		return Text("Msg_Title_ContentMissing"); // it lies beside the game, so no server has to do with it
	return Text(_title.CheckNetwork() ? "Msg_Network_Unstable" : "Msg_Network_Disconnected");
}

/// False when something is missing.
TaskOf<bool> TitlePatch::LoadData()
{
	ResourceMgr& resources = ResourceMgr::Instance();
	co_await resources.LoadManifestAsync();
	AppMgr& app = AppMgr::Instance();
	if (app.ConfigData._updateBundle)
	{
		// Until the player has agreed, the screens here get by with what is built in. Whatever they fetched would be missing from
		// the size that he is told, and the picture would stand still meanwhile.
		_title.GetWorld().Get<Assets>().LetLoadsDownload(false);
		co_await CheckCatalog(app.BundleVersion);
		// Loading it is quiet, but without a catalog nothing could be downloaded later.
		if (!AddressableMgr::Instance().HasCatalog())
			co_return false;
	}
	const bool hasTables = co_await LoadGameData();
	if (!hasTables)
		co_return false;
	co_return co_await ScenarioMgr::Instance().LoadTable(FLocalizeString::Instance().Language());
}

Task TitlePatch::CheckCatalog(std::string catalogName)
{
	_title.GetWorld().Get<Assets>().RemoveAllCatalogs();
	const std::string path = AddressablePath::RemotePath() + "/Addressables/catalog_" + catalogName;
	const Clock& clock = _title.GetWorld().Get<Host>().GetClock();
	co_await AddressableMgr::Instance().LoadAndApplyCatalog(path + ".json?t=" + std::to_string(clock.LocalNow().Ticks()),
		path + ".hash?t=" + std::to_string(clock.LocalNow().Ticks()));
}

// Terms --------------------------------------------------------------------------------------------------------------

void TitlePatch::GoOn()
{
	_running.Cancel();
	if (FSaveData::Instance().GetValueToBoolean(eSAVETYPE::TERMSOFUSE, false))
	{
		_title.Popup().ShowTopBtns();
		_running.Start(Patch());
		return;
	}
	_title.Popup().ShowTouchToStartProgress();
	_title.ShowUI<UILawPopup>();
}

// Patch --------------------------------------------------------------------------------------------------------------

Task TitlePatch::Patch()
{
	bool isReady = false;
	try
	{
		isReady = co_await AssetLoadAndPatch();
	}
	catch (const std::exception& error)
	{
		Log::Exception(error, "Patching the content");
		HideProgress();
		_title.HideFilm();
		CommonUIManager::Instance().ShowSystemConfirm(Text("Msg_Network_Unstable"));
	}
	if (!isReady)
	{
		_title.SetTitleState(eTitleStateType::Quit);
		_title.Popup().HideLoadingLabel();
		_title.Popup().ShowTouchToStartProgress();
		co_return;
	}
	const Reply connected = co_await ConnectServer();
	if (!connected)
	{
		_title.Popup().HideLoadingLabel();
		_title.Popup().ShowTouchToStartProgress();
		if (connected.end != eRequestEnd::TimedOut) // the connection reports that itself
			CommonUIManager::Instance().ShowSystemConfirm(Text("Msg_Network_Unstable"));
		co_return;
	}
	co_await CommonUIManager::Instance().Init_LoadUI();
	co_await _title.ShowTitle();
	_title.Popup().HideLoadingLabel();
	_title.Popup().HideLoadingBar();
	_title.Popup().ShowTouchToStart();
}

/// True when all content is here.
TaskOf<bool> TitlePatch::AssetLoadAndPatch()
{
	AddressableMgr& assets = AddressableMgr::Instance();
	std::vector<std::string> labels = AddressableMgr::PlatformLabels();
	labels.insert(labels.end(), assets.DownLoadLabelList.begin(), assets.DownLoadLabelList.end());

	const int64_t size = co_await MeasureDownload(labels);
	if (size < 0)
	{
		CommonUIManager::Instance().ShowSystemQuit(TextOf(eDownloadFault::Missing) + "\nAddressables GetDownload Size Failed");
		co_return false;
	}
	if (size > 0 && !AppMgr::Instance().ConfigData._updateBundle) // all of it came with the game: there is nothing to download
	{
		CommonUIManager::Instance().ShowSystemQuit(Text("Msg_Title_ContentMissing"));
		co_return false;
	}
	if (size > 0)
	{
		const bool isWanted = co_await AskDownload(size);
		if (!isWanted)
			co_return false;
		LogOnce(eAnalyticsLogEvent::DOWNLOAD_01_START);
		LogOnce(eAnalyticsLogEvent::DOWNLOAD_02_DONE);
		_title.SetTitleState(eTitleStateType::Patch);
		_title.ShowFilm();
		_title.Popup().ShowLoadingBar();
		_title.Popup().SetVisibleDownloadLoopObj(true);
		const eDownloadFault fault = co_await DownloadAll(std::move(labels), size);
		HideProgress();
		if (fault == eDownloadFault::None)
			co_await _title.WaitForSkip();
		_title.HideFilm();
		if (fault != eDownloadFault::None)
		{
			// What has arrived is kept, so the next try goes on from here. Only that a server which has changed meanwhile
			// needs a fresh look at what it offers.
			_isServerChanged = fault == eDownloadFault::Missing || fault == eDownloadFault::Damaged;
			CommonUIManager::Instance().ShowSystemConfirm(TextOf(fault));
			co_return false;
		}
		LogOnce(eAnalyticsLogEvent::DOWNLOAD_03_COMPLETE);
		_title.GetWorld().Get<GameContent>().Drop(); // what the title has read from its built-in copies
		_title.GetWorld().Get<Animation>().Drop();
	}
	_title.GetWorld().Get<Assets>().LetLoadsDownload(true);
	co_await WarmUpShaders();
	AppMgr::Instance().SetQualityLevel();
	AppMgr::Instance().SetEvent_ErrorMessageEvent();
	_title.SetTitleState(eTitleStateType::DravixReady);
	co_return true;
}

void TitlePatch::HideProgress()
{
	_title.Popup().SetVisibleDownloadLoopObj(false);
	_title.Popup().HideLoadingBar();
	_title.Popup().HideLoadingLabel();
}

/// Below 0 when the server's catalog is not complete. Only a new one could help.
TaskOf<int64_t> TitlePatch::MeasureDownload(std::vector<std::string> labels)
{
	try
	{
		co_return co_await AddressableMgr::Instance().GetDownloadSizeAsync(std::move(labels));
	}
	catch (const AssetError& error)
	{
		Log::Exception(error, "Measuring the download");
	}
	co_return -1;
}

TaskOf<bool> TitlePatch::AskDownload(int64_t size)
{
	Answer<bool> answer;
	CommonUIManager::Instance().ShowSystemYesNo(
		Text("NoticeTitle"), Text("Msg_Additional_Download_Data", FormatSize(size)), [answer]() mutable { answer.Set(true); },
		[answer]() mutable { answer.Set(false); });
	co_return co_await answer;
}

/// While it lives, loading leaves most of each frame to what moves on the screen.
class QuietLoading
{
public:
	explicit QuietLoading(Assets& assets) : _assets(assets), _before(assets.LoadingPriority())
	{
		assets.SetLoadingPriority(eLoadingPriority::Low);
	}
	~QuietLoading() { _assets.SetLoadingPriority(_before); }

private:
	Assets& _assets;
	eLoadingPriority _before;
};

/// Label by label, so that what the game needs first is here first.
TaskOf<eDownloadFault> TitlePatch::DownloadAll(std::vector<std::string> labels, int64_t size)
{
	Assets& assets = _title.GetWorld().Get<Assets>();
	const QuietLoading quiet(assets);
	DownloadProgress progress(size, _title.GetWorld().RealTime());
	int64_t finished = 0;
	ShowProgress(progress);
	for (const std::string& label : labels)
	{
		const auto labelSize = static_cast<int64_t>(assets.DownloadSize({ label }));
		if (labelSize == 0)
			continue;
		DownloadMilestones milestones(FSaveData::Instance(), labelSize);
		const Download download = assets.Fetch({ label });
		while (!download.IsDone())
		{
			const auto arrived = static_cast<int64_t>(static_cast<double>(labelSize) * download.Progress());
			if (const std::optional<int> megabytes = milestones.Reach(arrived))
				AnalyticsManager::Instance().LogEvent({ "DOWNLOAD_" + std::to_string(*megabytes) + "MB" });
			progress.Update(finished + arrived, _title.GetWorld().RealTime());
			ShowProgress(progress);
			co_await NextFrame();
		}
		if (!download.IsSuccess())
		{
			Log::Warning("Downloading " + label + ": " + download.Error());
			co_return download.Fault();
		}
		finished += labelSize;
	}
	DownloadMilestones::Finish(FSaveData::Instance());
	co_return eDownloadFault::None;
}

void TitlePatch::ShowProgress(const DownloadProgress& progress)
{
	_title.Popup().SetLoadingBarValue(progress.Text(), progress.Share());
}

/// Once for each version of the game on this device.
Task TitlePatch::WarmUpShaders()
{
	_title.Popup().ShowLoadingLabel(Text("Title_Text_Checking_Data"));
	co_await AddressableMgr::Instance().LoadAssetAsync("Shader");
	Settings& store = FSaveData::Instance().Store();
	const std::string key = AppMgr::Instance().ConfigData._version + "_ShaderWarmUp";
	if (store.Has(key))
		co_return;
	_title.Popup().ShowLoadingLabel(Text("ShaderWarmUp"));
	// A few may take long. One in each frame, and the picture goes on living.
	for (const Shader& shader : Shader::All())
	{
		co_await NextFrame();
		_title.GetWorld().Get<Renderer>().WarmUp({ std::make_shared<Material>(shader) });
	}
	store.SetInt(key, 1);
}
