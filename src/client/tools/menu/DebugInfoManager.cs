using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Tells in the upper left corner what a developer has changed about the game, so that nobody wonders at it. Nothing is there as long as all is as players have it.</summary>
public sealed class DebugInfoManager : Behaviour
{
    private const int Order = 995, FramesBetweenLooks = 15, SlowFrame = 190;

    /// <summary>The battle that runs is to show how the game does on a device that is too slow.</summary>
    internal static bool IsSlow { private get; set; }

    private static readonly (string Text, string Color, Func<Globals, bool> IsOn)[] _labelConfigs =
    [
        ("CHEAT MODE", "enemy", it => it.settings.IsCheatModeEnabled()), ("TIME TRAVEL", "gold", _ => TimeManager.IsTimeTraveling()), ("NO TUTORIAL", "violet", it => !it.settings.ShouldShowTutorials(false)),
        ("SILENT", "violet", it => it.settings.IsSilentModeEnabled()), ("CONTROLLING AI", "violet", it => it.settings.IsFeatureToggleEnabled(FeatureToggle.ControlsEnemyUnits)),
        ("ON A SERVER", "green", it => it.gameServices.localBackend == null),
    ];

    private TextLabel[]? _labels;
    private FPSDisplay? _fps;
    private SceneObject? _layer;

    protected override void OnFrame()
    {
        var globals = Get<Globals>()!;
        if (globals.settings is null || globals.gameServices is null) return;
        if (globals.settings.IsFeatureToggleEnabled(FeatureToggle.ForceLowFps) || IsSlow && RunningBattle.IsActive) Thread.Sleep(SlowFrame);
        if (globals.settings.IsFeatureToggleEnabled(FeatureToggle.PrintClicks)) LogTaps();
        if (Clock.Frame % FramesBetweenLooks != 0) return;
        var hasFps = globals.settings.IsFeatureToggleEnabled(FeatureToggle.ShowFps);
        if (_layer == null)
        {
            if (!hasFps && !Array.Exists(_labelConfigs, it => it.IsOn(globals))) return;
            Build();
        }
        for (var i = 0; i < _labelConfigs.Length; i++) _labels![i].SceneObject.SetActive(_labelConfigs[i].IsOn(globals));
        _fps!.SceneObject.SetActive(hasFps);
    }

    /// <summary>From the front to the back.</summary>
    private static void LogTaps()
    {
        foreach (var finger in Devices.Fingers.Where(it => it.Phase == TouchPhase.Began))
            QMLogger.LogDebug($"Tapped at {finger.Position}: {string.Join(" < ", EventRouter.RaycastAll(finger.Position).Select(it => DescribePlace(it.Transform)))}");
    }

    private static string DescribePlace(Transform place) => place.Parent == null ? place.SceneObject.Name : $"{DescribePlace(place.Parent)}/{place.SceneObject.Name}";

    private void Build()
    {
        _layer = Layer("DebugInfo", Order);
        _layer.KeepAcrossScenes = true;
        var row = At(Row(_layer, 14), Align.UpperLeft, 8, 0, 1000, 30);
        _labels = Array.ConvertAll(_labelConfigs, it =>
        {
            var label = Parts.In(Text("", "caption", row), it.Color);
            (label.Text, label.Wrap) = (it.Text, false);
            return Parts.Rim(label);
        });
        _fps = FPSDisplay.Create(_layer);
    }
}
