#include "game/app/StartFault.h"

#include "engine/asset/Bundle.h"

struct StartFaultTexts
{
	eSystemLanguage language;
	const char *isRunning, *cannotWrite, *isDamaged;
};

static constexpr StartFaultTexts kTexts[] = {
	{ eSystemLanguage::English, "The game is already running.",
		"The game cannot write to its data folder. Check that you may, and that there is room.",
		"Files of the game are missing or damaged. Please install it again." },
	{ eSystemLanguage::Korean, "게임이 이미 실행 중이에요.", "데이터 폴더에 쓸 수 없어요. 권한과 남은 공간을 확인해 주세요.",
		"게임 파일이 없거나 손상됐어요. 다시 설치해 주세요." },
	{ eSystemLanguage::Japanese, "ゲームはすでに起動しています。",
		"データフォルダーに書き込めません。権限と空き容量を確認してください。",
		"ゲームのファイルがないか、壊れています。もう一度インストールしてください。" },
	{ eSystemLanguage::ChineseSimplified, "游戏已在运行。", "无法写入数据文件夹，请检查权限和剩余空间。",
		"游戏文件缺失或已损坏，请重新安装。" },
	{ eSystemLanguage::ChineseTraditional, "遊戲已在執行中。", "無法寫入資料夾，請檢查權限與剩餘空間。",
		"遊戲檔案遺失或已損壞，請重新安裝。" },
	{ eSystemLanguage::Spanish, "El juego ya está abierto.",
		"No se puede escribir en la carpeta de datos. Revisa los permisos y el espacio libre.",
		"Hay archivos del juego dañados o que faltan. Vuelve a instalarlo." },
};

static const StartFaultTexts& TextsIn(eSystemLanguage language)
{
	for (const StartFaultTexts& texts : kTexts)
		if (texts.language == (language == eSystemLanguage::Chinese ? eSystemLanguage::ChineseTraditional : language))
			return texts;
	return kTexts[0];
}

/// Without this bundle not even the title can be shown. The title itself checks all other content.
static bool IsWholeBundle(const std::filesystem::path& file)
{
	try
	{
		return Bundle::FromFile(file) != nullptr;
	}
	catch (const std::runtime_error&)
	{
		return false;
	}
}

std::string FindStartFault(
	const FolderLock& lock, const std::filesystem::path& data, const std::filesystem::path& content, eSystemLanguage language)
{
	const StartFaultTexts& texts = TextsIn(language);
	switch (lock.State())
	{
	case eFolderLock::HeldByAnother:
		return texts.isRunning;
	case eFolderLock::NotWritable:
		return texts.cannotWrite + ("\n" + data.string());
	case eFolderLock::Held:
		break;
	}
	const std::filesystem::path resources = content / "packaged/Resources.bundle";
	return IsWholeBundle(resources) ? std::string() : texts.isDamaged + ("\n" + resources.string());
}
