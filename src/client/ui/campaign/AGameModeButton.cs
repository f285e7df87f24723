using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.KalnGameModes;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>
/// The card of a game mode on the battle tab. Each mode has a class derived from this, which is found by itself. The card's properties decide whether it stands among the modes that end soon, that are always there, or that are still locked.
/// </summary>
public abstract class AGameModeButton : PoolableWidget
{
    internal const float Height = 206;
    protected const float Edge = 20;
    private const float FaceSize = 190, PillHeight = 48, TimeWidth = 150, StartWidth = 300, TokensWidth = 216, PlaceWidth = 150, RoadHeight = 28, EventSize = 46, RewardSize = 56, ChestSize = 84, SmallChestSize = 52, EmblemSize = 42, BelowHeight = 38;

    private static readonly TimeSpan _soon = TimeSpan.FromDays(2);
    private readonly IntervalScheduler _everySecond = new(1);
    private Image _card = null!, _light = null!, _face = null!, _lock = null!, _time = null!, _tokens = null!;
    private HorizontalLayout _emblems = null!;
    private RectTransform _ownEmblem = null!, _enemyEmblem = null!;
    private TextLabel _title = null!, _below = null!, _tokenCount = null!, _between = null!;
    private Countdown _timeLeft = null!;

    /// <summary>When the card disappears or changes, for cards that show no time.</summary>
    private DateTime? _end;
    private RectProgressBar _road = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private bool _hasReward;
    private string _words = "";
    private LeaderboardPositionWidget? _place;
    private ImprovementWidget? _improvements;
    private Image? _season, _frame, _new;

    /// <summary>How far the player has come in the mode.</summary>
    /// <param name="Lower">The value at which the current step began.</param>
    protected internal readonly record struct Road(int Now, int Lower, int Upper);

    protected IFeatureUnlocker FeatureUnlocker => Player.FeatureUnlocker;
    protected IImprovementCalculator ImprovementCalculator => Player.ImprovementCalculator;

    protected abstract GameModeGuiElementId GuiElementId { get; }

    /// <summary>The card's place within its group.</summary>
    protected internal virtual int Order => 0;

    /// <summary>Whether the game has the mode at the moment. Otherwise its card is hidden.</summary>
    protected internal virtual bool IsThere => true;

    /// <summary>The time until the mode ends; null for modes that are always there.</summary>
    protected internal virtual TimeSpan? TimeLeft => null;

    /// <summary>Whether a locked card shows the time that is left to unlock it.</summary>
    protected virtual bool TellsTimeWhileLocked => false;

    /// <summary>Whether the mode has not begun yet. <see cref="TimeLeft"/> is then the time until it begins.</summary>
    protected virtual bool IsAnnounced => false;

    /// <summary>Whether the mode begins only in some days. It is announced that early so that players know of it.</summary>
    internal bool IsFarAway => IsAnnounced && TimeLeft > _soon;

    /// <summary>A term, or a text that is the same in every language.</summary>
    protected abstract string Title { get; }

    /// <summary>A few words about what the mode offers at the moment.</summary>
    protected abstract string Below { get; }

    /// <summary>Whether <see cref="Below"/> changes while it is shown, as it tells a time or a season.</summary>
    protected virtual bool IsBelowInMotion => false;

    /// <summary>A picture that replaces the portrait of <see cref="Unit"/>.</summary>
    protected virtual Sprite? OwnFace => null;

    protected Image Face => _face;

    /// <summary>The unit whose portrait the card shows.</summary>
    protected abstract string? Unit { get; }
    protected abstract string Rarity { get; }

    /// <summary>The season whose icon and light the card has; null when the mode has no seasons.</summary>
    protected virtual SeasonLook? Season => null;

    /// <summary>The tokens that the mode's battles cost; null when they cost something else.</summary>
    protected virtual IAbstractStaminaProgression? Tokens => null;
    protected virtual ATokenWidgetVisuals? TokenVisuals => null;

    /// <summary>The progress that the card's bar shows; null without a bar.</summary>
    protected internal virtual Road? Progress => null;
    protected virtual string ProgressStyle => "bar.fill.gold";

    /// <summary>Whether the player has not seen the mode's present content yet. False when the text below the title tells it.</summary>
    protected virtual bool IsNew => false;

    /// <summary>The reward for completing the progress; null when it is not known.</summary>
    protected virtual IPossibleChestOrDroptableReward? NextReward => null;

    /// <summary>A chest that can be opened in the mode now.</summary>
    protected virtual ChestId? WaitingChest => null;

    /// <summary>The emblems of two guilds that fight each other, the player's own first.</summary>
    protected virtual (string? Own, string? Enemy)? Emblems => null;
    protected virtual string BetweenEmblems => "";

    /// <summary>The text on the progress bar, which names what is counted.</summary>
    protected virtual string ProgressWords => "UI/HeroReleaseScreen_ScorePointProgressBar_Text";

    /// <summary>Whether the numbers of the progress can be long and need separators.</summary>
    protected virtual bool HasLongProgress => false;

    /// <summary>The name of the progress for the tooltip.</summary>
    protected virtual string ProgressName => "UI/LegendaryEvent_NextReward";

    /// <summary>The ranking in which the player's place is shown; null for none.</summary>
    protected virtual IExplicitLeaderboardProgression? Ranking => null;

    /// <summary>The game mode whose live events are shown on the card.</summary>
    protected virtual GameMode? Mode => null;

    protected abstract ImprovementState OnUpdateGreenDot();
    protected abstract void HandleOnClickedInternal();
    protected internal abstract bool GameModeIsUnlocked();

    /// <summary>Whether the card looks open although the player may not take part yet. A tap still tells what unlocks the mode.</summary>
    protected virtual bool LooksOpen => GameModeIsUnlocked();

    /// <summary>What unlocks the mode, in a few words for the card and as a sentence for players who tap it.</summary>
    protected abstract (string Below, string Flyout, (string, object?)[] Parameters) GetLockedFlyoutLoca();

    protected virtual void TellWhatOpens(Localize label)
    {
        var (_, flyout, parameters) = GetLockedFlyoutLoca();
        label.Show(flyout, parameters);
    }

    /// <summary>Starts an event that has begun: its time counts from the moment when the player first sees it.</summary>
    protected virtual void StartIfNecessary() { }

    public void Show()
    {
        StartIfNecessary();
        var isOpen = LooksOpen;
        _card.Style(isOpen ? $"tile.{Rarity}" : "line.off");
        _light.SceneObject.SetActive(isOpen);
        var season = isOpen ? Season : null;
        _light.Color = season?.Light.WithAlpha(0.6f) ?? Theme.Color($"{Rarity}/60");
        ShowSeason(season);
        _face.Sprite = OwnFace is { } own ? own : Unit is { } unit ? PortraitArt.Get(UnitArt.Look(unit), 256, clear: true) : null;
        _face.SceneObject.SetActive(_face.Sprite != null);
        _face.Color = isOpen ? Color.White : new(0.20f, 0.23f, 0.33f);
        _title.Say(Title).In(isOpen ? "text" : "muted");
        if (isOpen) _below.Say(_words = Below).In($"{Rarity}+45");
        else
        {
            var (below, _, parameters) = GetLockedFlyoutLoca();
            _below.Say(below, parameters).In("muted");
        }
        _lock.SceneObject.SetActive(!isOpen);
        var left = isOpen || TellsTimeWhileLocked ? TimeLeft : null;
        _time.SceneObject.SetActive(left != null);
        _end = left == null && TimeLeft is { } unseen && unseen > TimeSpan.Zero ? Player.TimeSource.GetServerTimeUtcAsDateTime() + unseen : null;
        var isAnnounced = IsAnnounced;
        // The text for the start is wide and stands lower, as there is no room beside the lock.
        At(_time, Align.UpperLeft, 12, isAnnounced && !isOpen ? -62 : -12, isAnnounced ? StartWidth : TimeWidth, PillHeight);
        // When the time has run out the card looks different, so that it is filled again.
        _timeLeft.Show(
            Player.TimeSource.GetServerTimeUtcAsDateTime() + left, Player.TimeSource,
            (label, first, second) =>
            {
                var time = TimeStringUtil.OneLineFormat(first, second);
                if (isAnnounced) KalnLocalization.MachinesOfWar.GameModeButton_TeaserTime(label, time);
                else label.Label.Text = time;
            }, Menus.Refresh);
        SetupGreenDot(this, ref _improvements, isOpen ? OnUpdateGreenDot : null);
        ShowNew(IsNew, isOpen);
        ShowTokens();
        ShowProgress(isOpen ? Progress : null);
        ShowReward(_road.SceneObject.ActiveSelf ? NextReward : null);
        if (isOpen && WaitingChest is { } chest) ShowChest(chest);
        ShowEmblems(isOpen ? Emblems : null);
        // Beside a progress bar there is only room for icons.
        _liveEvents.HasWords = !_road.SceneObject.ActiveSelf;
        if (isOpen && Mode is { } mode) _liveEvents.Show(mode, interactive: false, RelevantLiveEventsWidget.Context.GameModeScreen);
        else _liveEvents.Hide();
        ShowPlace(isOpen ? Ranking : null);
        ShowMore();
    }

    /// <summary>Puts a dot on a part of the card when something can be collected in a mode, without the amount. A card can have several, one for each mode that it opens.</summary>
    /// <param name="dot">The dot; it is made when it is null.</param>
    /// <param name="onUpdateGreenDot">Tells whether there is something to collect; null while the mode is locked.</param>
    protected static void SetupGreenDot(Component container, ref ImprovementWidget? dot, Func<ImprovementState>? onUpdateGreenDot, float x = 16, float y = 16)
    {
        dot ??= ImprovementWidget.SetUp(container, null, showNumber: false, x: x, y: y);
        dot.SetState(onUpdateGreenDot?.Invoke() ?? default);
        dot.OnUpdateGreenDot = onUpdateGreenDot;
    }

    private void ShowSeason(SeasonLook? season)
    {
        if (season != null && _season == null)
        {
            _season = Sign(season.Sign, "text", this, Align.LowerRight, -FaceSize - 6, 16, 56);
            // The frame is drawn below the pieces that hang over the card's edge.
            _frame = Shape.New<Image>("SeasonFrame", "frame.season", _card).Stretch();
            _frame.Transform.SiblingIndex = 0;
        }
        if (_season == null || _frame == null) return;
        _frame.SceneObject.SetActive(season != null);
        // An announcement needs the place of the season's icon.
        _season.SceneObject.SetActive(season != null && !IsAnnounced);
        if (season != null) (_season.Sprite, _season.Color, _frame.Color) = (Theme.Icon(season.Sign), season.Light.Light(0.3f), season.Light);
    }

    private void ShowNew(bool isNew, bool isOpen)
    {
        if (isNew) _new ??= Ribbon("UI/GameModes_New", "green", this, Align.UpperRight, 0, 0, 130, 44);
        _new?.SceneObject.SetActive(isNew);
        // On a locked card the lock has the usual place.
        if (isNew) At(_new!, Align.UpperRight, isOpen ? -56 : -12, isOpen ? -8 : -66, 130, 44);
    }

    /// <summary>Moves the text below the title aside, for an icon.</summary>
    protected void IndentBelow(float by) => _below.Stretch(Edge + by, 12, Edge, Height - 12 - BelowHeight);

    /// <summary>The plate with the time that is left.</summary>
    protected Component TimePill => _time;

    /// <summary>For what only some cards show.</summary>
    protected virtual void ShowMore() { }
    protected virtual void BuildMore() { }

    private void StretchRoad(float left) => _road.Stretch(left, 104, FaceSize - Edge + (_hasReward ? RewardSize + 4 : 0), Height - 104 - RoadHeight);

    /// <summary>Shows the player's place before the progress bar, where the live events are.</summary>
    private void ShowPlace(IExplicitLeaderboardProgression? ranking)
    {
        if (ranking != null && _place == null)
        {
            _place = LeaderboardPositionWidget.Create(this, ranking, hasSign: false);
            At(_place, Align.UpperLeft, 12, -PillHeight - 16, PlaceWidth, PillHeight);
        }
        _place?.SceneObject.SetActive(ranking != null);
        StretchRoad(ranking != null ? 12 + PlaceWidth + 8 : _liveEvents.Count is > 0 and var events ? 12 + events * (EventSize + RelevantLiveEventsWidget.SmallSpacing) : Edge);
        if (ranking != null) _place!.Show(LeaderboardPositionWidget.UpdateMode.KeepOldValueUntilNewFetched);
    }

    public void HandleOnClicked()
    {
        Menus.Tracking.GuiInteraction(GuiId.GameModes, GuiElementId, TrackingActionTypeId.GuiIsInteractedWith);
        if (GameModeIsUnlocked())
        {
            HandleOnClickedInternal();
            return;
        }
        FlyoutManager.ShowGenericMessage(TellWhatOpens, SceneObject);
    }

    /// <summary>Tokens grow back and seasons end while the page is open.</summary>
    protected override void OnFrame()
    {
        if (_end is { } end && Player.TimeSource.GetServerTimeUtcAsDateTime() >= end)
        {
            _end = null;
            Menus.Refresh();
            return;
        }
        var isInMotion = IsBelowInMotion && GameModeIsUnlocked();
        if (!isInMotion && !_tokens.SceneObject.ActiveSelf || !_everySecond.IsScheduled()) return;
        if (isInMotion && Below != _words) Show();
        else ShowTokens();
    }

    private void ShowTokens()
    {
        var tokens = GameModeIsUnlocked() && LooksOpen ? Tokens : null;
        _tokens.SceneObject.SetActive(tokens != null);
        if (tokens == null) return;
        At(_tokens, Align.UpperLeft, _time.SceneObject.ActiveSelf ? 12 + TimeWidth + 8 : 12, -12, TokensWidth, PillHeight);
        _tokenCount.Say("UI/BattleTokens_Named", ("AMOUNT", tokens.GetCurrentAmount()), ("MAX", tokens.GetMaxAmount()));
        _tokenCount.In(tokens.CanSpendDefaultAmount() ? "text" : "muted");
    }

    private void ShowProgress(Road? road)
    {
        _road.SceneObject.SetActive(road != null);
        if (road is not var (now, lower, upper)) return;
        _road.Init(Math.Max(1, upper - lower));
        _road.ImmediatelySetValue(now - lower);
        SayProgress(now, upper);
        _road.NameAtRest(ProgressName);
    }

    // Modes that are always there have narrow cards, which only have room for the first number.
    private void SayProgress(int now, int upper)
    {
        if (TimeLeft == null) _road.Text.Say(Numbers.Write(now));
        else if (HasLongProgress) _road.Text.Say(ProgressWords, ("CURRENT", Numbers.Write(now)), ("MAX", Numbers.Write(upper)));
        else _road.Text.Say(ProgressWords, ("CURRENT", now), ("MAX", upper));
    }

    /// <summary>Moves the bar when only the progress has changed. Otherwise the card is filled again.</summary>
    internal void UpdateProgress()
    {
        if (!_road.SceneObject.ActiveSelf || Progress is not var (now, lower, upper) || _road.MaxValue != Math.Max(1, upper - lower)) Show();
        else _road.AnimateToValue(now - lower, () => SayProgress(now, upper), (_, value) => SayProgress(lower + (int)MathF.Round(value), upper));
    }

    private void ShowReward(IPossibleChestOrDroptableReward? reward)
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        _hasReward = reward != null;
        if (reward == null) return;
        var tile = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<RewardWidget>(RewardSize, RewardSize), Transform);
        At(tile, Align.LowerRight, Edge - FaceSize, 104 + (RoadHeight - RewardSize) / 2, RewardSize, RewardSize).Show(reward, new());
    }

    /// <summary>Shows the chest that can be opened, in front of the portrait and below the tokens if there is room.</summary>
    private void ShowChest(ChestId chest)
    {
        // Beside tokens and the next reward only a corner is left.
        var isCrowded = _hasReward || _tokens.SceneObject.ActiveSelf && _road.SceneObject.ActiveSelf;
        var size = isCrowded ? SmallChestSize : ChestSize;
        var tile = WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<RewardWidget>(size, size), Transform);
        (isCrowded ? At(tile, Align.UpperRight, -60, -12, size, size) : PlaceChest(tile)).Show(chest, new());
    }

    /// <summary>Puts a chest on the place for rewards that can be collected.</summary>
    protected T PlaceChest<T>(T chest) where T : Component
    {
        var above = _tokens.SceneObject.ActiveSelf && !_road.SceneObject.ActiveSelf ? PillHeight + 16 : 16;
        return At(chest, Align.UpperRight, -FaceSize * 0.7f, -above, ChestSize, ChestSize);
    }

    private void ShowEmblems((string? Own, string? Enemy)? emblems)
    {
        _emblems.SceneObject.SetActive(emblems != null);
        if (emblems is not var (own, enemy)) return;
        At(_emblems, Align.UpperLeft, _time.SceneObject.ActiveSelf ? 12 + TimeWidth + 8 : 12, -12, 0, PillHeight);
        _between.Text = BetweenEmblems;
        _between.SceneObject.SetActive(_between.Text != "");
        foreach (var (place, emblem) in (ReadOnlySpan<(RectTransform, string?)>)[(_ownEmblem, own), (_enemyEmblem, enemy)])
        {
            place.SceneObject.SetActive(emblem != null);
            if (emblem != null) WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<GuildEmblemWidget>(EmblemSize, EmblemSize), place).Show(emblem);
        }
    }

    public override void ReturnToPool()
    {
        WidgetPool.ReturnAllTrackedInstances(this);
        base.ReturnToPool();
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
        Sign("clock", "gold", _time, 32);
        _timeLeft = Countdown.On(Text("", "body", _time));
        _tokens = Row(this, 8, "pill").Get<Image>()!;
        if (TokenVisuals is { } visuals)
        {
            Sign(visuals.Sign, _tokens, 36);
            _tokens.NameAtRest(visuals.NameTerm);
        }
        _tokenCount = Text("", "body", _tokens);
        _emblems = Row(this, 8, "pill");
        _emblems.Padding = new(8, 8, 3, 3);
        _emblems.SceneObject.Add<FitContent>().Width = true;
        _ownEmblem = Shape.New<RectTransform>("Own", "", _emblems).Size(EmblemSize, EmblemSize);
        _between = Text("", "caption", _emblems).In("text");
        _enemyEmblem = Shape.New<RectTransform>("Enemy", "", _emblems).Size(EmblemSize, EmblemSize);
        _road = RectProgressBar.Create(this, Align.UpperLeft, 0, 0, 0, RoadHeight, ProgressStyle);
        StretchRoad(Edge);
        _road.Text.Stretch();
        _liveEvents = RelevantLiveEventsWidget.Create(this, FaceSize, EventSize);
        _liveEvents.Init(Player.LiveEventsProgression, Player.HeroReleaseEventProgression, Player.BattlePassProgression, FeatureUnlocker);
        At(_liveEvents, Align.UpperLeft, 12, -PillHeight - 18, FaceSize, EventSize);
        _title = Line("heading", 46, 50);
        _below = Line("caption", 12, BelowHeight);
        _lock = Sign("lock", "muted+20", this, Align.UpperRight, -16, -14, 48);
        SetupGreenDot(this, ref _improvements, null, x: -4, y: -4);
        _improvements!.SayAtRest("UI/GameModes_SomethingWaits");
        BuildMore();

        TextLabel Line(string style, float low, float height)
        {
            var label = Text("", style, this, Align.LowerLeft, 0, 0, 0, 0).Rim().Stretch(Edge, low, Edge, Height - low - height);
            (label.MinSize, label.MaxSize) = (20, label.FontSize);
            return label;
        }
    }
}

/// <summary>The card of a mode that is unlocked by a power level.</summary>
public abstract class APowerLevelGameModeButton : AGameModeButton
{
    protected abstract Level PowerLevel { get; }

    protected sealed override (string, string, (string, object?)[]) GetLockedFlyoutLoca() => WhatOpens(FeatureUnlocker, PowerLevel);

    /// <summary>What unlocks the mode, in a few words and as a sentence. Before the end of the first campaign a battle is named instead of the power level, which most players have by then.</summary>
    internal static (string Below, string Flyout, (string, object?)[] Parameters) WhatOpens(IFeatureUnlocker unlocked, Level powerLevel) => !unlocked.CanDownloadDLC()
        ? ("UI/GameModes_AfterBattle", TermOf(KalnLocalization.Flyouts.UnlockCampaignAfterLevel15), [("BATTLE_INDEX", 15)])
        : ("UI/GameModes_FromPowerLevel", "UI/GameMode_Screen_PowerLevel_Unlock", [("POWER_LEVEL_REQUIRED", powerLevel.GetValue())]);
}
