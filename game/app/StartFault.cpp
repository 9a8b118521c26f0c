/*
 * Finds out before the game starts whether it can run from its folders, and puts the answer into
 * the player's language. FindStartFault covers what the player must mend outside the game, and its
 * empty result means that nothing was found. A damaged save is no such fault: AskAboutDamagedSave
 * turns it into a choice between going on and quitting. Both judge the same save file and its copy
 * through Settings.
 */
#include "game/app/StartFault.h"

#include "engine/asset/Bundle.h"
#include "engine/core/Format.h"
#include "engine/core/Settings.h"

#include <ctime>

#include <sys/stat.h>
#include <unistd.h>

// The rows below are filled by position, so a new text must be put at the same place in every
// language. In hasCopy, {0} becomes the time at which the copy was saved.
struct StartFaultTexts
{
	eSystemLanguage language;
	const char *isRunning, *cannotWrite, *isDamaged;
	const char *saveIsDamaged, *hasCopy, *hasNoCopy, *takeCopy, *beginAnew, *quit;
};

// English must stay first: it is what a language without a row of its own falls back to.
static constexpr StartFaultTexts kTexts[] = {
	{ eSystemLanguage::English, "The game is already running.",
		"The game cannot write to its data folder. Check that you may, and that there is room.",
		"Files of the game are missing or damaged. Please install it again.",
		"Your saved game is damaged. It is kept beside the new one, as it is.", "Play on with the last good copy, saved at {0}?",
		"There is no copy of it. Begin a new game?", "Play on", "New game", "Quit" },
	{ eSystemLanguage::Korean, "게임이 이미 실행 중이에요.", "데이터 폴더에 쓸 수 없어요. 권한과 남은 공간을 확인해 주세요.",
		"게임 파일이 없거나 손상됐어요. 다시 설치해 주세요.", "저장된 게임이 손상됐어요. 손상된 파일은 그대로 남겨 둘게요.",
		"{0}에 저장된 마지막 정상 사본으로 이어서 할까요?", "사본이 없어요. 새로 시작할까요?", "이어서 하기", "새로 시작",
		"종료" },
	{ eSystemLanguage::Japanese, "ゲームはすでに起動しています。",
		"データフォルダーに書き込めません。権限と空き容量を確認してください。",
		"ゲームのファイルがないか、壊れています。もう一度インストールしてください。",
		"セーブデータが壊れています。壊れたファイルはそのまま残しておきます。", "{0}の正常なコピーから続けますか？",
		"コピーがありません。はじめから始めますか？", "続ける", "はじめから", "終了" },
	{ eSystemLanguage::ChineseSimplified, "游戏已在运行。", "无法写入数据文件夹，请检查权限和剩余空间。",
		"游戏文件缺失或已损坏，请重新安装。", "存档已损坏。损坏的文件会原样保留。", "要用{0}保存的最后一份完好副本继续吗？",
		"没有副本。要重新开始吗？", "继续", "重新开始", "退出" },
	{ eSystemLanguage::ChineseTraditional, "遊戲已在執行中。", "無法寫入資料夾，請檢查權限與剩餘空間。",
		"遊戲檔案遺失或已損壞，請重新安裝。", "存檔已損壞。損壞的檔案會原樣保留。", "要用{0}儲存的最後一份完好副本繼續嗎？",
		"沒有副本。要重新開始嗎？", "繼續", "重新開始", "結束" },
	{ eSystemLanguage::Spanish, "El juego ya está abierto.",
		"No se puede escribir en la carpeta de datos. Revisa los permisos y el espacio libre.",
		"Hay archivos del juego dañados o que faltan. Vuelve a instalarlo.",
		"Tu partida guardada está dañada. El archivo se conserva tal como está.",
		"¿Seguir con la última copia buena, guardada el {0}?", "No hay ninguna copia. ¿Empezar una partida nueva?", "Seguir",
		"Partida nueva", "Salir" },
};

// Plain Chinese has no row and is answered with the traditional one.
static const StartFaultTexts& TextsIn(eSystemLanguage language)
{
	for (const StartFaultTexts& texts : kTexts)
		if (texts.language == (language == eSystemLanguage::Chinese ? eSystemLanguage::ChineseTraditional : language))
			return texts;
	return kTexts[0];
}

static std::filesystem::path SaveIn(const std::filesystem::path& data) { return data / "settings.db"; }

/// Without this bundle not even the title can be shown. The title itself checks all other content.
static bool IsWholeBundle(const std::filesystem::path& file)
{
	// Loading the bundle is the test. A null result and a runtime_error both count as damaged;
	// other kinds of exception pass through to the caller.
	try
	{
		return Bundle::FromFile(file) != nullptr;
	}
	catch (const std::runtime_error&)
	{
		return false;
	}
}

/// Left by a start as another user, such as with sudo, or by hand.
static bool IsObstacle(const std::filesystem::path& place, bool isFolder)
{
	// A missing place is no obstacle. One that exists must be of the right kind and readable, and
	// a folder must also be open to entering: a file named "content" is an obstacle, and so is a
	// folder named "device.key".
	return std::filesystem::exists(place) &&
		(std::filesystem::is_directory(place) != isFolder || ::access(place.c_str(), isFolder ? R_OK | X_OK : R_OK) != 0);
}

std::string FindStartFault(
	const FolderLock& lock, const std::filesystem::path& data, const std::filesystem::path& content, eSystemLanguage language)
{
	const StartFaultTexts& texts = TextsIn(language);
	// The lock is judged first, so while another instance holds it, the files are not examined at
	// all.
	switch (lock.State())
	{
	case eFolderLock::HeldByAnother:
		return texts.isRunning;
	case eFolderLock::NotWritable:
		// The brackets make a std::string first; two plain C strings could not be joined with +.
		return texts.cannotWrite + ("\n" + data.string());
	case eFolderLock::Held:
		break;
	}
	// The game would run, and forget everything; or take a copy for damaged that it only has no room to open.
	const std::string save = SaveIn(data), copy = Settings::CopyOf(save);
	const eSettingsFile state = Settings::Examine(save);
	// The copy matters only when the save is damaged, so an unusable copy beside a good save does
	// not stop the start.
	const bool needsCopy = state == eSettingsFile::Damaged && std::filesystem::exists(copy);
	if (state == eSettingsFile::Unusable || (needsCopy && Settings::Examine(copy) == eSettingsFile::Unusable))
		return texts.cannotWrite + ("\n" + save);
	// The first obstacle ends the search, and its path is added so that the player knows what to
	// mend.
	for (const auto& [place, isFolder] : { std::pair(data / "content", true), std::pair(data / "device.key", false) })
		if (IsObstacle(place, isFolder))
			return texts.cannotWrite + ("\n" + place.string());
	const std::filesystem::path resources = content / "packaged/Resources.bundle";
	return IsWholeBundle(resources) ? std::string() : texts.isDamaged + ("\n" + resources.string());
}

static std::string LocalTimeOf(const std::string& file)
{
	struct stat status = {};
	std::tm local = {};
	// The question mark remains if the file's time cannot be read or converted. The format needs
	// 16 characters for a four-digit year, which fits with its closing zero.
	char text[32] = "?";
	if (::stat(file.c_str(), &status) == 0 && ::localtime_r(&status.st_mtime, &local) != nullptr)
		std::strftime(text, sizeof text, "%Y-%m-%d %H:%M", &local);
	return text;
}

std::optional<StartQuestion> AskAboutDamagedSave(const std::filesystem::path& data, eSystemLanguage language)
{
	const std::string save = SaveIn(data), copy = Settings::CopyOf(save);
	// Any state other than damaged asks nothing; an unusable save is reported by FindStartFault
	// instead.
	if (Settings::Examine(save) != eSettingsFile::Damaged)
		return std::nullopt;
	const StartFaultTexts& texts = TextsIn(language);
	const std::string what = std::string(texts.saveIsDamaged) + "\n";
	// A copy that exists but is not usable is treated like none, so the player is never offered
	// one that failed its examination.
	if (!std::filesystem::exists(copy) || Settings::Examine(copy) != eSettingsFile::Usable)
		return StartQuestion{ what + texts.hasNoCopy, texts.beginAnew, texts.quit };
	return StartQuestion{ what + Format(texts.hasCopy, LocalTimeOf(copy)), texts.takeCopy, texts.quit };
}
