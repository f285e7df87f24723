using Engine;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>Shows near the upper edge which settings a developer has changed, so that their effects are not taken for mistakes. Nothing is shown if all settings are those of players.</summary>
public sealed class DebugInfoManager : Behaviour
{
    private const string TimeTravel = "TIME TRAVEL", OwnRules = "LOCAL GAME CONFIG";
    /// <summary>Colours that are brighter than any in the game's theme.</summary>
    internal const string Red = "FF0000", Yellow = "FFEB04", Green = "00FF00";
    private const string Cyan = "00FFFF", Magenta = "FF00FF";
    private const string OwnServer = "Local ENV", TestServer = "QA ENV", LiveServer = "LIVE ENV";
    /// <summary>The first row lies below the buttons at the edge of each page. The size of the text is a share of the width.</summary>
    private const float FirstRow = -100, FontShare = 0.022f;
    private const int Order = 995, FramesBetweenLooks = 15, SlowFrame = 190, HighRate = 60;

    private static readonly (string Text, string Color, Func<Globals, bool> IsOn)[] _labelConfigs =
    [
        ("CHEAT MODE", Red, it => it.settings.IsCheatModeEnabled()), (TimeTravel, Yellow, _ => TimeManager.IsTimeTraveling()),
        (OwnRules, Cyan, it => it.settings.GetGameConfigOverride() != null || it.settings.IsMultiConfigOverrideEnabled()), ("FAKE OFFLINE", Red, it => it.gameServices.IsFakeOffline()), ("NO TUTORIAL", Magenta, it => !it.settings.ShouldShowTutorials(false)),
        ("SILENT", Magenta, it => it.settings.IsSilentModeEnabled()), ("CONTROLLING AI", Magenta, it => it.settings.IsFeatureToggleEnabled(FeatureToggle.ControlsEnemyUnits)),
        (OwnServer, Green, static it => it.settings.IsCheatModeEnabled() && NameOf(it.gameServices.Environment) == OwnServer), (TestServer, Yellow, static it => NameOf(it.gameServices.Environment) == TestServer),
        (LiveServer, Red, static it => NameOf(it.gameServices.Environment) == LiveServer),
    ];

    /// <summary>The places of a row's labels, as shares of the width.</summary>
    private static readonly float[] _columns = [0.03f, 0.33f, 0.66f];

    private TextLabel[]? _labels;

    /// <summary>The labels in the order in which they appeared. A new one takes the place of one that has gone.</summary>
    private readonly List<TextLabel?> _shown = [];
    private FPSDisplay? _fps;
    private SceneObject? _layer;

    protected override void OnFrame()
    {
        var globals = Get<Globals>()!;
        if (globals.settings is null || globals.gameServices is null) return;
        if (globals.settings.IsFeatureToggleEnabled(FeatureToggle.ForceHighFps)) RenderSettings.TargetRate = HighRate;
        else if (globals.settings.IsFeatureToggleEnabled(FeatureToggle.ForceLowFps)) Thread.Sleep(SlowFrame);
        if (globals.settings.IsFeatureToggleEnabled(FeatureToggle.PrintClicks)) LogTaps();
        if (Clock.Frame % FramesBetweenLooks != 0) return;
        // The memory controls need the frame rate's display as well, as it also shows the memory in use.
        var hasFps = globals.settings.IsFeatureToggleEnabled(FeatureToggle.ShowFps) || globals.settings.IsFeatureToggleEnabled(FeatureToggle.MemoryDebugControls);
        if (_layer == null)
        {
            if (!hasFps && !Array.Exists(_labelConfigs, it => it.IsOn(globals))) return;
            Build();
        }
        for (var i = 0; i < _labelConfigs.Length; i++)
        {
            var label = _labels![i];
            Show(label, _labelConfigs[i].IsOn(globals));
            if (!label.SceneObject.ActiveSelf) continue;
            if (_labelConfigs[i].Text == TimeTravel) label.Text = $"{TimeTravel}: {(globals.userProgression?.DebugProgression.GetFrozenInTimeAt() is { } at ? $"{at:d MMM yyyy HH:mm}" : Describe(TimeManager.GetOffset()))}";
            else if (_labelConfigs[i].Text == OwnRules) label.Text = $"{OwnRules}: {globals.settings.GetGameConfigOverride().ToStringNullSafe()}";
        }
        Arrange();
        _fps!.SceneObject.SetActive(hasFps);
    }

    private void Show(TextLabel label, bool isOn)
    {
        if (label.SceneObject.ActiveSelf == isOn) return;
        label.SceneObject.SetActive(isOn);
        var place = _shown.IndexOf(isOn ? null : label);
        if (place < 0) _shown.Add(label);
        else _shown[place] = isOn ? label : null;
    }

    private void Arrange()
    {
        var size = (int)(((RectTransform)_layer!.Transform).Rect.Width * FontShare);
        foreach (var (i, label) in _shown.OfType<TextLabel>().Index())
        {
            label.FontSize = size;
            label.RectTransform.AnchorMin = label.RectTransform.AnchorMax = new(_columns[i % _columns.Length], 1);
            label.RectTransform.AnchoredPosition = new(0, FirstRow - i / _columns.Length * size);
        }
    }

    /// <summary>Returns the kind of server. Without a known live server, any other than the own one counts as live.</summary>
    /// <returns>Null without a server.</returns>
    internal static string? NameOf(EnvironmentData server) => server.IsOnThisMachine ? null
        : new Uri($"http://{server.Host}").IsLoopback ? OwnServer
        : BuildSettings.Current.liveServer is { Length: > 0 } live && EnvironmentData.For(live).Host != server.Host ? TestServer : LiveServer;

    /// <summary>Returns a time such as "2d 3h 5s", without the parts that are 0.</summary>
    internal static string Describe(TimeSpan travelled)
    {
        var sign = travelled < TimeSpan.Zero ? "-" : "";
        travelled = travelled.Duration();
        List<string> parts = [];
        if (travelled.Days > 0) parts.Add($"{travelled.Days}d");
        if (travelled.Hours > 0) parts.Add($"{travelled.Hours}h");
        if (travelled.Minutes > 0) parts.Add($"{travelled.Minutes}m");
        if (travelled.Seconds > 0 || parts.Count == 0) parts.Add($"{travelled.Seconds}s");
        return sign + string.Join(' ', parts);
    }

    /// <summary>Logs the objects below each tap, from the front to the back.</summary>
    private static void LogTaps()
    {
        foreach (var finger in Devices.Fingers.Where(it => it.Phase == TouchPhase.Began))
            QMLogger.LogDebug($"Tapped at {finger.Position}: {string.Join("; ", EventRouter.RaycastAll(finger.Position).Select(it => RenderUtil.GetHierarchyString(it.Transform)))}");
    }

    private void Build()
    {
        _layer = Layer("DebugInfo", Order);
        _layer.KeepAcrossScenes = true;
        _labels = Array.ConvertAll(_labelConfigs, it =>
        {
            var label = Parts.In(Text("", "caption", _layer, Align.UpperLeft, 0, 0, 600, 60), it.Color);
            (label.Text, label.Wrap) = (it.Text, false);
            label.SceneObject.SetActive(false);
            return Parts.Rim(label);
        });
        _fps = FPSDisplay.Create(_layer);
    }
}
