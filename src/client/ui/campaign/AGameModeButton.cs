using Art;
using Engine;
using Engine.Views;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// A way to play, on the battle tab. Each mode is one class derived from this and takes part by being there. It stands among what ends soon, what is always
/// there, or what is still locked, as its answers tell.
/// </summary>
public abstract class AGameModeButton : PoolableWidget
{
    internal const float Height = 206;
    private const float Edge = 20, FaceSize = 190;

    private Image _card = null!, _light = null!, _face = null!, _lock = null!, _time = null!;
    private TextLabel _title = null!, _below = null!;
    private Countdown _timeLeft = null!;
    private ImprovementWidget _improvements = null!;

    protected IFeatureUnlocker FeatureUnlocker => Player.FeatureUnlocker;
    protected IImprovementCalculator ImprovementCalculator => Player.ImprovementCalculator;

    /// <summary>Among those of its group.</summary>
    protected internal virtual int Order => 0;

    /// <summary>Modes that the game does not have at the moment are not seen at all.</summary>
    protected internal virtual bool IsThere => true;

    /// <summary>None for what is always there.</summary>
    protected internal virtual TimeSpan? TimeLeft => null;

    /// <summary>A term, or words that are the same in every language.</summary>
    protected abstract string Title { get; }

    /// <summary>What waits there, in a few words.</summary>
    protected abstract string Below { get; }

    /// <summary>Who it is about.</summary>
    protected abstract string? Unit { get; }
    protected abstract string Rarity { get; }

    protected abstract ImprovementState OnUpdateGreenDot();
    protected abstract void HandleOnClickedInternal();
    protected internal abstract bool GameModeIsUnlocked();

    /// <summary>What opens it, in a few words, and in a sentence for whoever taps it all the same.</summary>
    protected abstract (string Below, string Flyout, (string, object?)[] Parameters) GetLockedFlyoutLoca();

    public void Show()
    {
        var isOpen = GameModeIsUnlocked();
        _card.Style(isOpen ? $"tile.{Rarity}" : "line.off");
        _light.SceneObject.SetActive(isOpen);
        _light.Color = Theme.Color($"{Rarity}/60");
        _face.Sprite = Unit is { } unit ? PortraitArt.Get(UnitArt.Look(unit), 256, clear: true) : null;
        _face.SceneObject.SetActive(_face.Sprite != null);
        _face.Color = isOpen ? Color.White : new(0.20f, 0.23f, 0.33f);
        _title.Say(Title).In(isOpen ? "text" : "muted");
        if (isOpen) _below.Say(Below).In($"{Rarity}+45");
        else
        {
            var (below, _, parameters) = GetLockedFlyoutLoca();
            _below.Say(below, parameters).In("muted");
        }
        _lock.SceneObject.SetActive(!isOpen);
        _time.SceneObject.SetActive(isOpen && TimeLeft != null);
        // What begins or ends then looks otherwise.
        _timeLeft.Show(
            isOpen ? Player.TimeSource.GetServerTimeUtcAsDateTime() + TimeLeft : null, Player.TimeSource, (label, first, second) => label.Label.Text = second == null ? first : $"{first} {second}", Menus.Refresh);
        _improvements.SetState(isOpen ? OnUpdateGreenDot() : default);
    }

    public void HandleOnClicked()
    {
        if (GameModeIsUnlocked())
        {
            HandleOnClickedInternal();
            return;
        }
        var (_, flyout, parameters) = GetLockedFlyoutLoca();
        FlyoutManager.ShowGenericMessage(label => label.Show(flyout, parameters), SceneObject);
    }

    protected sealed override void Build()
    {
        SceneObject.Name = GetType().Name;
        _card = SceneObject.Add<Image>();
        this.Tap(HandleOnClicked);
        _light = Light("gold/60", this, Align.MiddleRight, FaceSize * 0.22f, 0, FaceSize * 1.7f, Height * 1.5f);
        _face = Picture(null, this, Align.LowerRight, -4, 5, FaceSize, FaceSize);
        Shade("down", "ink/85", this, 5, 5, 5, Height * 0.3f);
        _time = Row(this, 8, "pill").Get<Image>()!;
        At(_time, Align.UpperLeft, 12, -12, 150, 48);
        Sign("clock", "gold", _time, 32);
        _timeLeft = Countdown.On(Text("", "body", _time));
        _title = Line("heading", 46, 50);
        _below = Line("caption", 12, 38);
        _lock = Sign("lock", "muted+20", this, Align.UpperRight, -16, -14, 48);
        _improvements = ImprovementWidget.SetUp(this, null, showNumber: false, x: -4, y: -4);

        TextLabel Line(string style, float low, float height)
        {
            var label = Text("", style, this, Align.LowerLeft, 0, 0, 0, 0).Rim().Stretch(Edge, low, Edge, Height - low - height);
            (label.MinSize, label.MaxSize) = (20, label.FontSize);
            return label;
        }
    }
}

/// <summary>Opens with the player's power level.</summary>
public abstract class APowerLevelGameModeButton : AGameModeButton
{
    protected abstract Level PowerLevel { get; }

    // Whoever wins the first campaign mostly has the power by then.
    protected sealed override (string, string, (string, object?)[]) GetLockedFlyoutLoca() => !FeatureUnlocker.CanDownloadDLC()
        ? ("UI/GameModes_AfterBattle", "UI/Campaign2_UnlockAfterLevel15_Flyout", [("BATTLE_INDEX", 15)])
        : ("UI/GameModes_FromPowerLevel", "UI/GameMode_Screen_PowerLevel_Unlock", [("POWER_LEVEL_REQUIRED", PowerLevel.GetValue())]);
}
