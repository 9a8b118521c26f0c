/// For developers: the masking shader, tilted widgets and a one-shot effect. dravix --scene WidgetTest
#pragma once

#include "engine/render/Material.h"
#include "engine/render/ParticleSystem.h"
#include "engine/widget/Image.h"
#include "engine/widget/Panel.h"
#include "schema/ScreenEnums.h"

/// The J key toggles a full-screen picture with a shaped hole.
class ClippingTest : public Component
{
	FIELDS(ClippingTest, kPanel, kMainTexture, kPosition, kMaskTexture, kSize, kTexture)

public:
	void StartClipping(bool show);

private:
	void OnActivated() override { LoadShader(); }
	void OnFrame() override;
	void LoadShader();

	Panel* kPanel = nullptr;
	std::string kMainTexture, kMaskTexture; // addresses
	Object* kPosition = nullptr;            // of the hole
	Vec2 kSize{ 0 };
	Picture* kTexture = nullptr;

	Material _mat{ "Shader/UI/Shaders/TutorialMasking.shader" };
	RenderTargetPtr _renderTexture;
	bool _isShown = false;
};

/// Plays a particle effect once, for a button or a clip's event.
class ConnectCommonEffect : public Component
{
	FIELDS(ConnectCommonEffect, Effect)
	OPERATIONS(ConnectCommonEffect, Play)

public:
	void Play();

private:
	void OnCreated() override { Effect->Owner().SetActive(false); }

	ParticleSystem* Effect = nullptr;
};

/// Says how far the UI3DTestObect below it are tilted.
class UI3DTest : public Component
{
public:
	FIELDS(UI3DTest, screenEffect, effectCamera, angle)
	OPERATIONS(UI3DTest, DamageTest)

	void DamageTest();

	float angle = 0; // degrees; 0 means 5

private:
	Object *screenEffect = nullptr, *effectCamera = nullptr;
};

/// Tilts its object towards the edge of the screen that it belongs to.
class UI3DTestObect : public Component
{
	FIELDS(UI3DTestObect, anchor)

private:
	void OnSceneStart() override;

	eANCHOR anchor = eANCHOR::CENTER;
};
