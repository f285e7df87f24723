/*
 * Offers switches and numbers for the recording camera, for what the main cameras draw and for the
 * guidelines. The rows keep no values themselves: they read the settings, camera masks or scene
 * each time. Camera settings go through Do, which stores the change and then has the running
 * camera movements load it.
 */
using Engine;

namespace KalnClient;

/// <summary>Controls the camera for recordings of battles.</summary>
public sealed class MarketingDebugOptionsMenu : DebugPanel
{
    /// <summary>
    /// Converts between seconds in the settings and the whole numbers of the row: 1.2 seconds shows
    /// as 12, and 12 is stored as 1.2. The getter rounds, since a bare cast would turn 11.99 into
    /// 11.
    /// </summary>
    private const int Tenths = 10;

    public override string Name => "Camera";
    public override int Order => 35;
    public override bool NeedsPlayer => false;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugToggle("Lead the camera with keys", MarketingDebugOptions.IsCameraControlEnabled,
            isOn => Do(() => MarketingDebugOptions.SetIsCameraControlEnabled(isOn))) { Note = "W and S, A and D, Q and E, Z and C; X puts it back" },
        new DebugToggle("Land around the board", MarketingDebugOptions.ShouldShowVignette, isOn =>
        {
            MarketingDebugOptions.SetShowVignette(isOn);
            // Without a battle only the stored setting changes.
            ViewCommandExecutor.Battle?.ShowOrHideVignette(isOn);
        }),
        new DebugHeading("What is drawn"),
        .. Layers.Names.Select(layer => new DebugToggle(layer, () => Cameras.All(camera => (camera.Mask & Layers.Mask(layer)) != 0), _ => OnToggleRender(layer))),
        new DebugToggle("UI", () => RenderSettings.HasInterface, _ => OnToggleRenderUICamera()) { Note = "All but this menu" },
        new DebugToggle("Guidelines", () => SceneObject.FindAll<GuidelineOverlay>().Length > 0, _ => GuidelineOverlay.Toggle()) { Note = "Middle, thirds and edges, above all pages" },
        new DebugHeading("How it moves"),
        .. Enum.GetValues<MarketingDebugOptions.Control>().SelectMany(control => (DebugElement[])
        [
            new DebugNumber($"{control}: follows within tenths of a second", 0, 3 * Tenths, () => (int)MathF.Round(MarketingDebugOptions.GetDampening(control) * Tenths),
                value => Do(() => MarketingDebugOptions.SetDampening(control, (float)value / Tenths))),
            new DebugNumber($"{control}: most in a second", 1, 100, () => (int)MarketingDebugOptions.GetMaxValueChange(control), value => Do(() => MarketingDebugOptions.SetMaxValueChange(control, value))),
        ]),
    ];

    /// <summary>The main cameras of all pages, also of those that are switched off behind this menu.</summary>
    private static IEnumerable<Camera> Cameras => SceneObject.FindAll<Camera>(inactive: true).Where(camera => camera.SceneObject.Tag == "MainCamera");

    private static void OnToggleRender(string layer)
    {
        // Flips just this layer's bit and leaves the others: mask 0110 with layer 0010 becomes
        // 0100, and a second call restores it.
        foreach (var camera in Cameras) camera.Mask ^= Layers.Mask(layer);
    }

    internal static void OnToggleRenderUICamera() => RenderSettings.HasInterface = !RenderSettings.HasInterface;

    /// <summary>Changes a setting, and applies it at once.</summary>
    private static void Do(Action change)
    {
        // The change must come first, because the cameras read the stored preferences again in the
        // next step.
        change();
        foreach (var camera in SceneObject.FindAll<MarketingCameraMovement>()) camera.InitFromPreferences();
    }
}
