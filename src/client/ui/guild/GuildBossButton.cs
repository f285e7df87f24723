/*
 * Draws the large cards of the guild page and fills in the one for the guild boss. The static
 * Create lays out the views once; Show then switches the card on or off, subscribes it to the boss
 * progression and draws the present state, and the listener callbacks redraw it from then on.
 * UpdateUI chooses between two faces, a boss with a health bar or a trophy between seasons, and
 * remembers the encounter so that the next call knows whether the bar may be animated. A schedule
 * of one second refreshes only the texts that depend on time. Deactivate ends the subscription,
 * and a later Show starts it again.
 */
using Art;
using Engine;
using Engine.Views;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>A large card on the guild's page that leads to the boss or the war.</summary>
internal static class GuildWay
{
    internal const float Height = 380, Edge = 24, BarHeight = 38;

    /// <summary>Makes a card with the title in its lower part.</summary>
    internal static RectTransform Create(EngineObject parent, string style, string title, Action onTap)
    {
        var card = Shape.New<Image>(title, style, parent);
        // The views on the card are placed by alignment and offset; a layout group, if there is
        // one, would move them.
        card.SceneObject.Get<LayoutGroup>()?.Enabled = false;
        // The width of 0 with a flexible share of 1 leaves the real width to the parent's layout;
        // only the height is fixed.
        card.Size(0, Height).Get<LayoutElement>()!.FlexibleWidth = 1;
        card.Tap(onTap);
        return card.RectTransform;
    }
}

/// <summary>The card of the guild's present boss, with the health that is left.</summary>
public sealed class GuildBossButton : Behaviour, IGuildBossStateChangedListener
{
    private MenuSystems _menus = null!;
    private Image _portrait = null!;
    private SceneObject _inBetweenSeasonsPortrait = null!, _attacksPlace = null!;
    private RectProgressBar _progressBar = null!;
    private Localize _progressBarText = null!;
    private TextLabel _below = null!, _attacks = null!;
    private ImprovementWidget _improvements = null!;
    /// <summary>
    /// The encounter drawn last, or null if there was none. UpdateUI compares it with the present
    /// one.
    /// </summary>
    private GuildBossEncounterModel? _encounter;
    private readonly IntervalScheduler _everySecond = new(1);
    /// <summary>
    /// Keeps the listener from being added twice, as Show can run many times before Deactivate.
    /// </summary>
    private bool _isListening;

    private IGuildBossProgression Boss => _menus.Player.guildBossProgression;

    internal static GuildBossButton Create(MenuSystems menus, EngineObject parent)
    {
        // The tap action is needed before the component exists, so the lambda captures this
        // variable, which is filled right after the card is made.
        GuildBossButton it = null!;
        var card = GuildWay.Create(parent, "tile.epic", "UI/GameMode_Screen_GuildBoss_Title", () => it.HandleOnButtonClicked());
        it = card.SceneObject.Add<GuildBossButton>();
        it._menus = menus;
        Light("epic/60", card, Align.UpperRight, 20, 20, 480, 480);
        it._portrait = Picture(null, card, Align.UpperRight, -6, -4, 330, 330);
        it._inBetweenSeasonsPortrait = Thing("trophy", "epic", card, Align.UpperRight, -30, -30, 240).SceneObject;
        Shade("down", "ink/90", card, 5, 5, 5, GuildWay.Height * 0.36f);
        Text("UI/GameMode_Screen_GuildBoss_Title", "heading", card, Align.LowerLeft, GuildWay.Edge, 116, 460, 52).Rim();
        it._below = Text("", "body", card, Align.LowerLeft, GuildWay.Edge, 76, 460, 40).Rim().In("epic+45");
        var bar = it._progressBar = RectProgressBar.Create(card, Align.LowerLeft, 0, 0, 100, GuildWay.BarHeight, "bar.fill.enemy");
        // The insets 26 and 380 - 26 - 38 = 316 leave 38 of the card's height for the bar, while
        // its width follows the card.
        bar.Stretch(GuildWay.Edge, 26, GuildWay.Edge, GuildWay.Height - 26 - GuildWay.BarHeight);
        it._progressBarText = Text("", "number.center", card, Align.LowerCenter, 0, 24, 460, 42, Align.MiddleCenter).Rim().SceneObject.Add<Localize>();
        var attacks = At(Row(card, 8, "pill"), Align.UpperLeft, 12, -12, 130, 48);
        (attacks.Padding, it._attacksPlace) = (new(14, 14, 0, 0), attacks.SceneObject);
        GuildBossTokenWidgetVisuals tokens = new();
        Sign(tokens.Sign, attacks.NameAtRest(tokens.NameTerm), 36);
        it._attacks = Text("", "body", attacks);
        it._improvements = ImprovementWidget.SetUp(card, menus.Player.ImprovementCalculator.GetForGuildBossGameModeButton, x: 4, y: 4);
        return it;
    }

    /// <summary>
    /// Hiding with false subscribes and redraws as well; only Deactivate ends the listening.
    /// </summary>
    public void Show(bool isVisible)
    {
        SceneObject.SetActive(isVisible);
        if (!_isListening) Boss.AddGuildBossStateChangeListener(this);
        _isListening = true;
        _improvements.UpdateState();
        UpdateUI(animate: false);
    }

    public void UpdateUI(bool animate)
    {
        var encounter = Boss.GetCurrentBossEncounter();
        // The card is between seasons without an encounter or in one of the six listed states; in
        // any other state it shows the boss.
        var isBetween = encounter == null || Boss.GetCurrentState() is GuildBossLogicState.Unknown or GuildBossLogicState.NoGuild or GuildBossLogicState.InitialLoading
            or GuildBossLogicState.SeasonRewardPending or GuildBossLogicState.LoadingAfterClaimingSeasonReward or GuildBossLogicState.NextSeasonDidNotStartYet;
        _inBetweenSeasonsPortrait.SetActive(isBetween);
        _portrait.SceneObject.SetActive(!isBetween);
        _progressBar.SceneObject.SetActive(!isBetween);
        _attacksPlace.SetActive(!isBetween && Boss.IsCurrentSeasonRunning());
        // Has to follow the switching of the bar, because ShowTime reads from it whether the line
        // below belongs to the next season.
        ShowTime();
        // The test for null is already part of isBetween and is repeated so that the compiler
        // knows the encounter exists in the other branch. The text is a child of the card, not of
        // the bar, so it stays visible here.
        if (isBetween || encounter == null) KalnLocalization.GuildBoss.GuildBossButton_SeasonEnded(_progressBarText);
        else
        {
            _portrait.Sprite = PortraitArt.Get(UnitArt.Look(encounter.BossUnitId) with { IsBoss = true }, 512, clear: true);
            _below.Say(KalnLocalization.Units.UnitNameTerm(encounter.BossUnitId));
            _progressBar.Stop();
            // The exact number is written at the end: the bar counts in fractions, which are too rough for the health of a strong boss.
            if (animate && encounter == _encounter) _progressBar.AnimateToValue(encounter.RemainingHP, () => ShowHealth(encounter.RemainingHP, encounter.MaxHP), (_, now) => ShowHealth((int)now, encounter.MaxHP));
            else
            {
                // At least 1, so that a MaxHP of 0 does not give the bar an empty range.
                _progressBar.Init(Math.Max(1, encounter.MaxHP), hideText: true);
                _progressBar.ImmediatelySetValue(encounter.RemainingHP);
                ShowHealth(encounter.RemainingHP, encounter.MaxHP);
            }
        }
        _encounter = encounter;
    }

    /// <summary>Attacks grow back and the next season comes nearer while the page is open.</summary>
    protected override void OnFrame()
    {
        if (_everySecond.IsScheduled()) ShowTime();
    }

    /// <summary>
    /// Writes the line below only while the bar is hidden; otherwise that line holds the boss's
    /// name.
    /// </summary>
    private void ShowTime()
    {
        _attacks.Text = KalnLocalization.Ui.StaminaTokens_Amount(Boss.BattleTokens.GetCurrentAmount(), Boss.BattleTokens.GetMaxAmount());
        if (!_progressBar.SceneObject.ActiveSelf) _below.Say(GuildBossGameModeSection.NextSeason(_menus.Player) ?? "");
    }

    public void HandleOnButtonClicked() => _menus.viewCommandExecutor.ToGuildBoss(isPlayerAction: true, forceShowLeaderboardTab: false);

    public void Deactivate()
    {
        if (_isListening) Boss.RemoveGuildBossStateChangeListener(this);
        _isListening = false;
    }

    public void HandleOnGuildBossStateChanged() => UpdateUI(animate: true);
    public void HandleOnGuildBossHealthUpdated() => UpdateUI(animate: true);
    public void HandleOnEncountersChanged() => UpdateUI(animate: false);
    public void HandleOnGuildBossEncounterStarted() { }
    public void HandleOnGuildBossEncounterCompleted() { }
    public void HandleOnGuildBossEncounterKilled() { }

    protected override void OnDestroyed()
    {
        // _menus is still null if the component is destroyed before Create has set it, and
        // Deactivate needs it to reach the progression.
        if (!Globals.ApplicationQuit && _menus != null) Deactivate();
    }

    private void ShowHealth(int now, int max) =>
        KalnLocalization.GuildBoss.GuildBossButton_HealthBar(_progressBarText, now, max);
}
