/*
 * Brings the game up once and fixes its picture, screen size and error display. OnCreated runs the
 * steps in order, and the quality methods turn saved options into settings of the renderer's
 * current level. ReadScreen measures the device, and InitScreenResolution derives the resolution
 * from those measures, so it must run second. Logged errors go from the log hook through the
 * world's task queue to HandleProcess.
 */
#include "game/core/AppMgr.h"

#include "engine/asset/Assets.h"
#include "engine/core/Text.h"
#include "engine/device/Input.h"
#include "engine/render/Renderer.h"
#include "game/base/FSaveData.h"
#include "game/base/Platform.h"
#include "game/base/Session.h"
#include "game/base/Utility.h"
#include "game/core/SaveWatch.h"
#include "game/ports/ScreenPort.h"

using enum eSAVETYPE;

static constexpr int kFrameRate = 60;
static constexpr int kScreenWidth = 1280;
static constexpr int kFirstQuality = 2;

// The order matters: each step finds ready what those before it have fixed.
void AppMgr::OnCreated()
{
	MonoSingleton::OnCreated();
	if (IsDuplicate())
		return;
	Host& host = GetHost();
	// Set this early because SetQualityLevel reads it to choose the upscaling.
	IsFSR = host.GetDevice().hasComputeShaders;
	KeepAcrossScenes();
	host.SetFrameRate(kFrameRate);
	Settings& store = FSaveData::Instance().Store();
	store.Delete("INITUUID"); // left behind by early versions
	StartTask(WatchSaves(store));
	StartTask(KeepCopies(store));
	host.SetRunsInBackground(true);
	ApplyPostprecessingWithAllCamera();
	SpareWeakDevice();
	// Has to precede the warm-up check below, whose key begins with the version from the
	// configuration.
	GetConfig();

	// Until the shaders of this version have been warmed up once, every device gets the same picture.
	if (store.Has(ConfigData._version + "_ShaderWarmUp"))
		SetQualityLevel();
	else
		SetQualityPipelineSettings(kFirstQuality);
	host.SetStaysAwake(true);
	SetMultiTouch(false);
	SetResolution();
	// A later change of size only renews the measures; this callback does not set the resolution
	// again.
	host.onResized = [this] { ReadScreen(); };

	ServerType = eDravixServerType::NONE;
	Platform::CreateStart(host.GetDevice(), [] { Session::Instance().Disconnect(); });
	TitleScene = "Title";
}

void AppMgr::GetConfig()
{
	Assets& assets = GetWorld().Get<Assets>();
	assets.AddReader<Config>({}, [](const AssetFile& file) {
		auto config = std::make_shared<Config>();
		config->Load(file.bytes.View(), file.address);
		return config;
	});
	// If the asset cannot be had, ConfigData keeps the values it already holds.
	if (const auto config = assets.LoadBuiltIn<Config>("System/Config"))
		ConfigData = *config;
}

// Picture ------------------------------------------------------------------------------------------------------------

void AppMgr::SpareWeakDevice()
{
	const Device& device = GetHost().GetDevice();
	// Lower case, because the names searched for below are written that way: "Mali-G78" becomes
	// "mali-g78" and matches "mali-g".
	const std::string graphics = ToLower(device.graphicsName);
	const bool isWeak = device.memoryMegabytes < 4000 || graphics.find("mali-g") != std::string::npos ||
		graphics.find("adreno(tm) 6") != std::string::npos;
	// Every level loses HDR, not just the active one, so a later change of quality does not bring
	// it back.
	for (int level = 0; isWeak && level < Renderer::kQualityLevels; level++)
		GetWorld().Get<Renderer>().QualityOf(level).hdr = false;
}

void AppMgr::SetQualityPipelineSettings(int level)
{
	GetWorld().Get<Renderer>().SetQualityLevel(std::clamp(level, 0, Renderer::kQualityLevels - 1));
}

void AppMgr::SetQualityLevel()
{
	FSaveData& saved = FSaveData::Instance();
	// Has to be asked before the reads below, which store defaults and would make the key exist.
	const bool isFirst = !saved.HasKey(GRAPHIC_QUALITY_LEVEL);
	// Reading also stores the defaults, so that the options screen finds them. The first run alone looks better than the
	// level that it stores.
	int level = saved.GetValueToInteger(GRAPHIC_QUALITY_LEVEL, 1);
	int frameRate = saved.GetValueToInteger(GRAPHIC_FRAME_RATE_LEVEL, 1);
	saved.GetValueToBoolean(GRAPHIC_CHAR_QUALITY_LEVEL, true);
	if (isFirst)
	{
		// Only the local value changes. The first run shows level 2 while 1 stays stored, so the
		// next start uses 1 unless the player has chosen otherwise.
		level = kFirstQuality;
		frameRate = 1;
		saved.SetValue(GRAPHIC_FRAME_RATE_LEVEL, frameRate);
	}
	SetQualityPipelineSettings(level);
	// A stored 0 gives 30 frames a second, any other value 60.
	GetHost().SetFrameRate(frameRate != 0 ? kFrameRate : kFrameRate / 2);
	// The call above has clamped its own copy, but QualityOf needs a valid index. With a level
	// outside the range, the renderer takes the nearest one and the finer options below are
	// skipped.
	if (level < 0 || level >= Renderer::kQualityLevels)
		return;

	Renderer& renderer = GetWorld().Get<Renderer>();
	Quality& quality = renderer.QualityOf(level);
	quality.upscaling = IsFSR ? eUpscaling::Sharp : eUpscaling::Linear;
	static constexpr float kRenderScales[] = { 0.75f, 1, 1.5f }; // the last one supersamples
	// The stored option is an index: 0 gives 0.75, 1 gives 1 and 2 gives 1.5. Values outside are
	// clamped, so 7 also gives 1.5.
	quality.renderScale = kRenderScales[std::clamp(saved.GetValueToInteger(GRAPHIC_MOBILE_SCREEN_RESOLUTION_LEVEL, 1), 0, 2)];
	// The result is dropped on purpose; the read is there to store the default.
	if (level == 3)
		saved.GetValueToBoolean(GRAPHIC_EFFECT_LEVEL, true);
	ApplyPostprecessingWithAllCamera();
	SetAntiAliasingMSAA(quality, saved.GetValueToBoolean(GRAPHIC_ANTI_ALIANCING, true));
	SetLighting(quality, saved.GetValueToInteger(GRAPHIC_LIGHT_EFFECT_LEVEL, 0));
	renderer.SetActiveQuality(quality);
}

void AppMgr::SetLighting(Quality& quality, int level)
{
	static constexpr struct
	{
		int lights;
		float shadowDistance;
	} kLevels[] = { { 2, 0 }, { 4, 20 }, { 4, 25 } };
	// An unknown level leaves the quality as it was. Level 1, for example, gives 4 lights per
	// object and a shadow distance of 20.
	if (level < 0 || level >= static_cast<int>(std::size(kLevels)))
		return;
	quality.lightsPerObject = kLevels[level].lights;
	quality.shadowDistance = kLevels[level].shadowDistance;
	quality.shadowCascades = 1;
}

void AppMgr::ApplyPostprecessingWithAllCamera()
{
	const bool wanted = FSaveData::Instance().GetValueToBoolean(GRAPHIC_LIGHT_EFFECT, true);
	for (Camera* camera : GetWorld().FindAll<Camera>(true))
		camera->hasPostEffects = wanted && camera->Owner().Tag() == "MainCamera";
}

// Screen -------------------------------------------------------------------------------------------------------------

void AppMgr::ReadScreen()
{
	const Device& device = GetHost().GetDevice();
	DeviceWidth = device.screenWidth;
	DeviceHeight = device.screenHeight;
	ScreenRatio = static_cast<float>(DeviceWidth) / static_cast<float>(DeviceHeight);
	// Screens narrower than 16:9 get a larger factor, up to 1.2. A ratio of 1.6 gives about 1.11;
	// 4:3 would give 1.33 and is cut to 1.2. From 16:9 upwards it is 1.
	FieldOfViewRatio = ScreenRatio < 2 ? std::clamp(1.7777778f / ScreenRatio, 1.0f, 1.2f) : 1.0f;
	// Once true it stays true, even if the window is made narrower later.
	IsWideScreen = IsWideScreen || ScreenRatio >= 2.26f;
}

void AppMgr::SetResolution()
{
	ReadScreen();
	InitScreenResolution();
}

void AppMgr::InitScreenResolution()
{
	const float shape = static_cast<float>(DeviceHeight) / static_cast<float>(DeviceWidth);
	// The height is cut, not rounded: 2340 by 1080 gives 590.77, hence 1280 by 590.
	GetHost().SetResolution(kScreenWidth, TruncateToInt(shape * kScreenWidth));
}

void AppMgr::SetMultiTouch(bool allowed) { GetWorld().Get<Input>().SetMultiTouch(allowed); }

// Errors for testers -------------------------------------------------------------------------------------------------

void AppMgr::SetEvent_ErrorMessageEvent()
{
	// The flag keeps a second call from subscribing again.
	if (!IsShowErrorMsg || _addedErrorEvent)
		return;
	_addedErrorEvent = true;
	// Any thread may log, but only this one may show something.
	_errorHook = Log::Subscribe([&tasks = GetWorld().Tasks()](const LogLine& line) {
		if (line.level == eLogLevel::Error || line.level == eLogLevel::Exception)
			tasks.Post([text = std::string(line.text) + "\n" + std::string(line.trace)] {
				// Looked up only when the task runs, as the manager may be gone by then.
				if (AppMgr* app = Find())
					app->HandleProcess(text);
			});
	});
}

void AppMgr::RemoveEvent_ErrorMessageEvent()
{
	if (!IsShowErrorMsg || !_addedErrorEvent)
		return;
	_addedErrorEvent = false;
	_errorHook.Reset();
}

void AppMgr::HandleProcess(const std::string& text)
{
	// Outside QA builds the error goes neither to the clipboard nor to the screen.
	if (!IsQA)
		return;
	GetHost().SetClipboard(text);
	Screens().ShowErrorMessage(text);
}
