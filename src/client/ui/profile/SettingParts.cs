using Engine;
using Engine.Views;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The sliders for volume and vibration. Changes apply at once and are saved.</summary>
internal sealed class SettingSliders : Behaviour
{
    private const float Silence = -80;

    private readonly List<(Slider Slider, Func<float> Get)> _sliders = [];

    public static SettingSliders Create(EngineObject parent, Settings settings)
    {
        var it = Stack(parent, 24).SceneObject.Add<SettingSliders>();
        // Without a sound player the values are only saved.
        it.Slide("music", "UI/PauseMenu_Music", Silence, 0, settings.GetMusicVolume, SoundPlayer.Instance is { } music ? music.SetMusicVolume : settings.SetMusicVolume);
        it.Slide("sound", "UI/PauseMenu_Sound", Silence, 0, settings.GetSoundVolume, SoundPlayer.Instance is { } sounds ? sounds.SetSoundVolume : settings.SetSoundVolume);
        it.Slide("vibrate", "UI/PauseMenu_ScreenShake", 0, 1, settings.GetScreenShake, settings.SetScreenShake);
        return it;
    }

    public void Refresh()
    {
        foreach (var (slider, get) in _sliders) slider.SetSilently(get());
    }

    private void Slide(string sign, string term, float min, float max, Func<float> get, Action<float> set)
    {
        var row = Row(this, 20);
        Sign(sign, "cyan", row, 56);
        Text(term, "body", row).Size(170, 44);
        var slider = Shape.New<Slider>(term, "slider", row).Grow();
        (slider.Min, slider.Max) = (min, max);
        slider.Changed.Add(set);
        _sliders.Add((slider, get));
    }
}

/// <summary>A setting that a tap switches to its next value. It is highlighted while it is on, and never looks disabled.</summary>
internal sealed class SettingTile : Behaviour
{
    private const float Height = 150;

    private TextLabel _text = null!;
    private Image _sign = null!;

    public static SettingTile Create(string sign, EngineObject parent, Action onTap, Action then)
    {
        var button = Shape.New<Button>(sign, "button", parent);
        var it = button.SceneObject.Add<SettingTile>();
        var stack = Stack(button, 6).Grow();
        stack.ChildAlignment = Align.MiddleCenter;
        var middle = Row(stack);
        middle.ChildAlignment = Align.MiddleCenter;
        it._sign = Sign(sign, "white", middle, 62);
        it._text = Text("", "body.center", stack);
        button.Clicked.Add(onTap);
        button.Clicked.Add(then);
        button.Feel();
        return it;
    }

    /// <summary>The next value; after the last one the first.</summary>
    public static T Next<T>(T value) where T : struct, Enum
    {
        var all = Enum.GetValues<T>();
        return all[(Array.IndexOf(all, value) + 1) % all.Length];
    }

    public void Show(BattleSpeed speed) => Show(speed != BattleSpeed.Normal, $"UI/PauseMenu_BattleSpeed_{speed}");
    public void Show(GraphicsQuality quality) => Show(quality == GraphicsQuality.Best, $"UI/Settings_Graphics_{quality}");

    public void Show(bool isOn, string term)
    {
        // The size is set again, as the style would change it to that of a usual button.
        Get<Button>()!.Style(isOn ? "button.chosen" : "button");
        var size = GetOrAddComponent<LayoutElement>();
        (size.MinWidth, size.PreferredWidth, size.PreferredHeight, size.FlexibleWidth) = (0, 0, Height, 1);
        _text.Say(term).In(isOn ? "white" : "text");
        _sign.Color = Theme.Color(isOn ? "white" : "cyan");
    }
}

/// <summary>The version of the game and the player's id, for which the support asks.</summary>
internal sealed class VersionLines : Behaviour
{
    /// <summary>The name of the label, which opens the developers' menu.</summary>
    internal const string VersionLabel = "Version";

    private Func<MenuSystems?> _getMenus = null!;
    private TextLabel _version = null!, _player = null!;
    private string? _userId;

    public static VersionLines Create(EngineObject parent, Func<MenuSystems?> getMenus)
    {
        var it = Stack(parent, 0).SceneObject.Add<VersionLines>();
        (it._getMenus, it._version, it._player) = (getMenus, Text("", "caption.center", it), Text("", "caption.center", it));
        (it._version.SceneObject.Name, it._player.SceneObject.Name) = (VersionLabel, "UserId");
        it._version.Tap(it.HandleOnVersionTapped);
        it._player.Tap(it.HandleOnUserIdTapped);
        return it;
    }

    /// <param name="userId">The player's id; null where the game has no accounts, empty while the player is not signed in.</param>
    public void Show(string? userId)
    {
        _userId = userId;
        ActiveBuildSettings build = new();
        var version = build.VersionWithVersionCode;
        if (BuildSettings.Current.showBuildInfoInSettings && build.DebugInfo != "") version += $"\n{build.DebugInfo}";
        _version.Say("UI/Settings_Version", ("VERSION", version));
        _player.SceneObject.SetActive(userId != null);
        _player.Say("UI/Settings_UserId", ("PLAYER", string.IsNullOrEmpty(userId) ? "UI/Settings_NoUserId" : userId));
    }

    private void HandleOnVersionTapped() => _getMenus()?.ShowDebugMenuForEnvironment();

    private void HandleOnUserIdTapped()
    {
        if (string.IsNullOrEmpty(_userId) || _getMenus() is not { } menus) return;
        menus.viewCommandExecutor.Share(ViewCommandExecutor.ShareMode.Natively, _userId);
        menus.FlyoutManager?.ShowGenericMessage("UI/Settings_Copied", _player.SceneObject);
    }
}
