using Engine;

namespace KalnClient;

/// <summary>The camera of those who record battles.</summary>
public sealed class MarketingDebugOptionsMenu : DebugPanel
{
    private const int Tenths = 10;

    public override string Name => "Camera";
    public override int Order => 35;

    public override IEnumerable<DebugElement> Elements =>
    [
        new DebugToggle("Lead the camera with keys", MarketingDebugOptions.IsCameraControlEnabled,
            isOn => Do(() => MarketingDebugOptions.SetIsCameraControlEnabled(isOn))) { Note = "W and S, A and D, Q and E, Z and C; X puts it back" },
        new DebugToggle("Dark edges", MarketingDebugOptions.ShouldShowVignette, isOn =>
        {
            MarketingDebugOptions.SetShowVignette(isOn);
            ViewCommandExecutor.Battle?.ShowOrHideVignette(isOn);
        }),
        .. Enum.GetValues<MarketingDebugOptions.Control>().SelectMany(control => (DebugElement[])
        [
            new DebugNumber($"{control}: follows within tenths of a second", 0, 3 * Tenths, () => (int)MathF.Round(MarketingDebugOptions.GetDampening(control) * Tenths),
                value => Do(() => MarketingDebugOptions.SetDampening(control, (float)value / Tenths))),
            new DebugNumber($"{control}: most in a second", 1, 100, () => (int)MarketingDebugOptions.GetMaxValueChange(control), value => Do(() => MarketingDebugOptions.SetMaxValueChange(control, value))),
        ]),
    ];

    /// <summary>It holds at once.</summary>
    private static void Do(Action change)
    {
        change();
        foreach (var camera in SceneObject.FindAll<MarketingCameraMovement>()) camera.InitFromPreferences();
    }
}
