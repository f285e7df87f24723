/*
 * Lets the player choose among a few arena opponents and shows the own team below them. The
 * methods that receive news, such as ShowSeason and UpdatePvpEncounters, only store state, and
 * those that change the opponents then ask the surrounding screen to refresh. Fill draws the
 * stored state: the spinner or the cards while a season runs, otherwise the season's ending. Each
 * card is a PvpDuelElement, which works out the opponent's lineup and hands it on when the player
 * taps the fight button. The bar of the chests is set up separately, since victories can change
 * while the opponents stay the same.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

/// <summary>The opponents in the arena, and the player's own defence. Between two seasons it shows when the next one begins.</summary>
public sealed class PvpDuelScreen : Behaviour, IPvpDuelScreen
{
    private const int NumVisibleEncounters = 3;
    private const float CardWidth = 320, BestCardWidth = 360, SpinnerSize = 400, AvatarSize = 100, FaceSize = 92, SmallFaceSize = 74;

    private readonly List<PvpEncounter> _encounters = [];
    /// <summary>
    /// One picture per place in the player's team, created once in Build. ShowPlayer hides those it
    /// does not need.
    /// </summary>
    private readonly List<Image> _lineup = [];
    private MenuSystems _menus = null!;
    private PvpScreen _screen = null!;
    private PvpTierProgress _pvpTierProgress = null!;
    /// <summary>
    /// Stays null until SetupTierProgressBar has found a season with tiers. It is kept so that
    /// ShowRatingIncrease can animate with the same steps.
    /// </summary>
    private MultiLevelProgressionModel? _progressionModel;
    /// <summary>
    /// Two lists that fill the same row, because the recommended card is wider: 360 against 320.
    /// </summary>
    private WidgetList<PvpDuelElement> _cards = null!, _bestCard = null!;
    private WidgetList<PlayerAvatarWidget> _avatar = null!;
    private SceneObject _duelGroup = null!, _enemies = null!;
    private TextLabel _name = null!, _power = null!;
    private PvpSeasonEnding _ending = null!;
    private LoadingViewManager _spinner = null!;
    private Button _others = null!;
    private CanvasGroup _othersFader = null!;
    private bool _isRunning = true, _isSpinning;

    private IPvpProgression Arena => _menus.Player.pvpProgression;

    /// <param name="tiers">The bar of the season's chests, which stands elsewhere on the page.</param>
    public static PvpDuelScreen Create(EngineObject parent, PvpScreen screen, MenuSystems menus, IPvpTierProgressBar tiers, Action<Component> onRefreshOpponents)
    {
        var stack = Stack(parent, 18);
        var it = stack.SceneObject.Add<PvpDuelScreen>();
        (it._screen, it._menus) = (screen, menus);
        it._pvpTierProgress = new(menus.Player.pvpProgression, menus.Player.productsProgression, tiers, it, menus.viewCommandExecutor);
        // Build already uses the screen and the menus, so both have to be set before.
        it.Build(onRefreshOpponents);
        return it;
    }

    public void SetVisible(bool visible) => SceneObject.SetActive(visible);
    /// <summary>
    /// Stops a running animation before the bar is unloaded, so that it does not go on with a bar
    /// that is gone.
    /// </summary>
    public void Hide()
    {
        _pvpTierProgress.StopTierProgressBarAnimation();
        _pvpTierProgress.Unload();
    }

    /// <summary>
    /// Only remembers the state. The view follows at the next Fill.
    /// </summary>
    public void ShowSeason(bool isRunning) => _isRunning = isRunning;

    public void RefreshAll() => _menus.Refresh();

    /// <summary>Animates the newly won victories.</summary>
    public void ShowRatingIncrease()
    {
        // Brings the model up to date first. Without league data it may still be null, and then
        // nothing is animated.
        SetupTierProgressBar();
        if (_progressionModel != null) _pvpTierProgress.Animate(_progressionModel);
    }

    /// <summary>
    /// Shows the spinner until the next UpdatePvpEncounters. The flag also makes that answer count
    /// as new, even if it brings the same opponents.
    /// </summary>
    public void ShowOpponentRefreshSpinner()
    {
        _isSpinning = true;
        _encounters.Clear();
        _screen.Refresh();
    }

    /// <summary>
    /// Takes over the opponents and redraws only if something visible has changed. Null is treated
    /// as an empty list, but does not touch the bar of the chests.
    /// </summary>
    public void UpdatePvpEncounters(List<PvpEncounterProgressionData>? encounters)
    {
        var season = Arena.GetCurrentSeason();
        // Cuts the list before sorting: of five opponents, the first three as received remain, and
        // these are then ordered by place. Without a season, league and season number are 0.
        var now = (encounters ?? []).Take(NumVisibleEncounters).Select(it => new PvpEncounter(it, season?.GetLeagueIndex() ?? 0, season?.GetSeasonNumber() ?? 0)).OrderBy(it => it.opponentPosition).ToList();
        // Compares in order, so a changed sequence counts as a change too. If just one gain goes
        // from 20 to 21, the cards are drawn again. The flag must be read here before the next
        // line clears it, or the spinner could stay after an unchanged answer.
        var isSame = !_isSpinning && now.Select(Identify).SequenceEqual(_encounters.Select(Identify));
        _isSpinning = false;
        if (isSame)
        {
            // The answer also contains the number of victories.
            if (encounters != null) SetupTierProgressBar();
            return;
        }
        _encounters.Clear();
        _encounters.AddRange(now);
        _screen.Refresh();

        // The possible gain and loss are compared as well, as they change with the ranking.
        static object Identify(PvpEncounter it) => (it.opponentId, it.pvpSeason, it.encounterId, it.opponentRating, it.ratingGain, it.GetRatingLoss(useReducedRatingLoss: false));
    }

    /// <summary>Fills the view. The previous cards have to be back in the pool.</summary>
    public void Fill()
    {
        SetupTierProgressBar();
        _duelGroup.SetActive(_isRunning);
        // Called in both cases, before the early return, so that the ending also learns when a
        // season is running again.
        _ending.Show(_isRunning, Arena.GetCurrentSeason(), _menus.Player.TimeSource);
        if (!_isRunning) return;
        // Either the spinner's place or the row of opponents is active, not both.
        _spinner.Transform.Parent!.SceneObject.SetActive(_isSpinning);
        _enemies.SetActive(!_isSpinning);
        // The button is made invisible instead of being hidden, so that nothing moves.
        (_others.Interactable, _othersFader.Alpha) = (!_isSpinning, _isSpinning ? 0 : 1);
        _spinner.SetLoadingState(_isSpinning, "UI/PvP_Screen_Loading", immediately: true);
        // Recommends the opponent with the highest gain among those that are not stronger than the player.
        var (own, powers) = (GetOwnPower(), _encounters.ToDictionary(it => it, it => PvpDuelElement.GetPower(it, _menus.Player)));
        // Equal gains are decided by the lower power. With an own power of 1000 and opponents of
        // 900 (gain 20), 800 (gain 20) and 1200 (gain 30), the last is left out and the one with
        // 800 wins. If all are stronger, the weakest is recommended. Without opponents the result
        // is null, and the loop below has nothing to do.
        var best = _encounters.Where(it => powers[it] <= own).MaxBy(it => (it.ratingGain, -powers[it])) ?? _encounters.MinBy(it => powers[it]);
        foreach (var encounter in _encounters)
        {
            var isBest = encounter == best;
            (isBest ? _bestCard : _cards).Add().Show(encounter, isBest, _menus);
        }
        ShowPlayer();
    }

    private void Build(Action<Component> onRefreshOpponents)
    {
        var group = Stack(this, 18);
        _duelGroup = group.SceneObject;
        var title = Row(group);
        var words = Stack(title, 0).Grow();
        Text("UI/PVP_Screen_ChooseOpponent", "heading", words);
        // Explains that a strong opponent may have a low place and bring little.
        Text("UI/PVP_Screen_ChooseOpponent_Info", "caption", words).In("muted+30");
        // The action reads the field at the tap, when it has long been assigned, and passes the
        // button itself to the receiver.
        _others = Act("UI/PVP_Screen_OtherOpponents", "button", title, () => onRefreshOpponents(_others), "again");
        _othersFader = _others.GetOrAddComponent<CanvasGroup>();
        Sign(RewardWidget.SignOf(ResourceType.gems), _others, 40).NameAtRest("Resources/gems_Plural");
        Text(Numbers.Write(Arena.GetRefreshOpponentsCost()), "number", _others);
        // The place of the spinner is as high as a card, so that the page keeps its height while
        // the opponents are loading.
        _spinner = LoadingViewManager.Create(Shape.New<RectTransform>("Waiting", "", group).Size(0, PvpDuelElement.Height), SpinnerSize);
        _spinner.Init(_screen.GuiId, _screen.WidgetPool, null);
        var enemies = Row(group, 12);
        (_enemies, enemies.ChildAlignment) = (enemies.SceneObject, Align.MiddleCenter);
        (_cards, _bestCard) = (new(_screen, enemies, CardWidth, PvpDuelElement.Height), new(_screen, enemies, BestCardWidth, PvpDuelElement.Height));

        var own = Row(group, 18, "line.own").Explain("UI/PVP_Screen_OwnTeam_Title", "UI/PVP_Screen_OwnTeam_Description");
        own.Padding = new(18, 18, 14, 14);
        _avatar = new(_screen, Shape.New<RectTransform>("Avatar", "", own).Size(AvatarSize, AvatarSize), AvatarSize, AvatarSize);
        var about = Stack(own, 2).Grow();
        _name = Text("", "heading", about);
        // The power label is created only two lines below. This works because the action reads the
        // field when it runs, not here.
        var power = Row(about, 6).Tell(() => _screen.TooltipManager?.ShowTitleDescription(_power.SceneObject, ArrowPosition.Down, KalnLocalization.Tooltips.HeroDetails_Power));
        Sign("power", "gold", power, 34);
        _power = Text("", "number", power).In("gold");
        // The loop runs to the count inclusive, which gives one picture more than there are spawn
        // points: the last is for the machine of war.
        for (var i = 0; i <= PvpProgression.FIXED_SPAWNPOINTS_COUNT; i++)
        {
            var face = Shape.New<Image>("Hero", "", own);
            Shape.New<Image>("Frame", "frame.own", face).Stretch(-4, -4, -4, -4);
            _lineup.Add(face);
        }
        _ending = PvpSeasonEnding.Create(this);
    }

    /// <summary>The player's heroes, and the machine of war at the end.</summary>
    private List<string> GetOwnTeam() => [.. Arena.GetBattleLineup(), .. Arena.GetBattleLineupMachineOfWar() is { Length: > 0 } machine ? (string[])[machine] : []];

    /// <summary>
    /// Heroes and machine of war together, as in PvpDuelElement.GetPower, so that Fill compares
    /// like with like. An empty team has the power 0.
    /// </summary>
    private int GetOwnPower() => GetOwnTeam().Sum(_menus.Player.UnitProgression.GetPowerForUnit);

    /// <summary>
    /// Adds a pooled avatar each time, so it relies on the same return to the pool as the cards in
    /// Fill.
    /// </summary>
    private void ShowPlayer()
    {
        var player = _menus.Player.playerProgression;
        // Refreshes the screen as soon as the profile starts to hide, because name and avatar can
        // be changed there.
        _avatar.Add().Show(player.GetSelectedAvatar(), onPressed: _ => _menus.viewCommandExecutor.ShowCurrentPlayerProfilePopup(new() { OnOneShotStartedHiding = _ => _screen.Refresh() }), isTappable: true);
        _name.Text = PlayerText.Of(player.GetName());
        _power.Text = Numbers.Write(GetOwnPower());
        var lineup = GetOwnTeam();
        // The pictures shrink only when every place is taken. With six places, five heroes take 5
        // × 92 = 460 and a full team 6 × 74 = 444, so the row does not grow with the machine.
        var size = lineup.Count < _lineup.Count ? FaceSize : SmallFaceSize;
        for (var i = 0; i < _lineup.Count; i++)
        {
            _lineup[i].Size(size, size).SceneObject.SetActive(i < lineup.Count);
            if (i < lineup.Count) _lineup[i].Sprite = RewardWidget.PictureOf(lineup[i]);
        }
    }

    /// <summary>
    /// Builds the steps of the bar from the season's tiers and sets it to the player's victories.
    /// Without league data the bar and the model stay as they were.
    /// </summary>
    private void SetupTierProgressBar()
    {
        if (!Arena.HasLeagueData()) return;
        var season = Arena.GetCurrentSeason();
        // Covers a missing season, missing tiers and an empty list alike, as none of them gives
        // the bar a step.
        if (season?.GetLeagueTiers() is not { Count: > 0 } tiers)
        {
            KalnViewLogger.Log($"Tried to setup progress bar but {(season == null ? "current season" : "pvpTiers")} was null", KalnCore.LogTopic.PvP, KalnCore.LogLevel.Error);
            return;
        }
        _progressionModel = new(tiers.ConvertAll(tier => tier.ratingDelta));
        _pvpTierProgress.Setup(_progressionModel.GetCurrentProgression(Arena.GetVisibleVictories(), includeLevelUp: true));
    }
}

/// <summary>An opponent with the difficulty, the heroes and the possible change of the rating.</summary>
public sealed class PvpDuelElement : PoolableWidget
{
    public const float Height = 700;
    /// <summary>
    /// The heroes take the places 0 to 4, and place 5 belongs to the machine of war.
    /// </summary>
    private const int MaxDisplayUnits = 5;
    private const float Edge = 14, Gap = 6, FaceSize = 186, LevelHeight = 28, RankSize = 30;

    /// <summary>
    /// These lists and the levels run in parallel: the same index means the same place in the team.
    /// Build has to fill them together.
    /// </summary>
    private readonly List<Image> _team = [], _frames = [], _ranks = [];
    private readonly List<TextLabel> _levels = [];
    private PvpEncounter _pvpEncounter = null!;
    /// <summary>
    /// The whole lineup, as it goes on to the battle. The card itself shows at most five heroes of
    /// it.
    /// </summary>
    private List<IUnitModel> _enemyUnits = null!;
    private IUnitModel? _enemyMachineOfWar;
    private MenuSystems _menus = null!;
    private Image _plate = null!, _noMachine = null!;
    private RectTransform _avatarPlace = null!;
    private PlayerAvatarWidget? _avatar;
    private TextLabel _chance = null!, _name = null!, _position = null!, _power = null!, _gain = null!, _loss = null!;
    private CostButton _fight = null!;
    private VerticalLayout _stack = null!;

    public PvpEncounter GetEncounter() => _pvpEncounter;

    /// <summary>The power of the defending heroes and their machine of war.</summary>
    public static int GetPower(PvpEncounter encounter, UserProgression player) =>
        encounter.opponentProgressionData.GetPublicProfileLineupPower(player.UnitProgression, player.itemProgression, new NullLogger(), includeMachineOfWar: true);

    /// <summary>
    /// Fills the card for one opponent. It may run repeatedly on the same card, so it sets each
    /// state in both directions instead of relying on a fresh one.
    /// </summary>
    public void Show(PvpEncounter encounter, bool isBest, MenuSystems menus)
    {
        var (player, opponent, logger) = (menus.Player, encounter.opponentProgressionData, KalnViewLogger.Logger ?? new NullLogger());
        (_pvpEncounter, _menus) = (encounter, menus);
        _enemyUnits = opponent.GetPublicProfileLineup(player.UnitProgression, player.itemProgression, logger);
        _enemyMachineOfWar = opponent.GetPublicProfileMachineOfWarLineup(player.UnitProgression, player.itemProgression, logger);
        var power = _enemyUnits.Sum(unit => unit.GetPower()) + (_enemyMachineOfWar?.GetPower() ?? 0);
        // Rates the opponent against the strongest team the player could form from what is
        // unlocked, not against the lineup shown below the cards.
        var difficulty = player.UnitProgression.GetDifficultyIndexForPower(
            IUnitProgressionExtensions.WeighHeroes(power), player.UnitProgression.GetUnlockedUnitsAndMachines().GetPowerOfStrongestTeam(player.pvpProgression.GetSpawnPoints()));
        this.Style(isBest ? "tile.legendary" : "line");
        // Sets the padding again, as the style brings its own.
        (_stack.Padding, _stack.Spacing) = (new(Edge, Edge, Edge, Edge), Gap);
        // An index beyond the list takes the nearest plate: with four plates, 6 becomes 3 and -1
        // becomes 0. The text below still gets the index as it is.
        _plate.Style(PowerBalance.Plates[Math.Clamp(difficulty, 0, PowerBalance.Plates.Count - 1)]);
        _chance.Say(KalnLocalization.Ui.BattlePreviewPopup_DifficultyDescription, difficulty);
        // Taken from the pool at the first Show and then kept, so that later opponents reuse the
        // same avatar.
        if (_avatar == null) _avatar = WidgetPool.GetInstance(GuiId, WidgetPool.GetTemplate<PlayerAvatarWidget>(FaceSize, FaceSize), _avatarPlace);
        _avatar.Show(opponent.avatar);
        _name.Text = PlayerText.Of(encounter.opponentName);
        _position.Say("UI/Home_Place", ("PLACE", encounter.opponentPosition + 1));
        _power.Text = Numbers.Write(power);
        _gain.Text = $"+{encounter.ratingGain}";
        _loss.Text = $"{encounter.GetRatingLoss(useReducedRatingLoss: false)}";
        for (var i = 0; i < _team.Count; i++)
        {
            // A short lineup leaves gaps instead of moving the machine forward: with three heroes,
            // places 3 and 4 are hidden and the machine still stands at place 5.
            var unit = i < MaxDisplayUnits ? _enemyUnits.ElementAtOrDefault(i) : _enemyMachineOfWar;
            _team[i].SceneObject.SetActive(unit != null);
            if (unit == null) continue;
            (_team[i].Sprite, _levels[i].Text) = (RewardWidget.PictureOf(unit.Id), $"{unit.GetLevel()}");
            // The names of the styles are in lower case. The invariant conversion keeps them
            // independent of the device's language.
            _frames[i].Style($"frame.{unit.GetRarity()}".ToLowerInvariant());
            // Machines of war have no rank.
            _ranks[i].SceneObject.SetActive(i < MaxDisplayUnits);
            (_ranks[i].Sprite, _ranks[i].Color) = KalnVisuals.RankSprite(unit.GetRank());
        }
        _noMachine.SceneObject.SetActive(_enemyMachineOfWar == null);
        _fight.Look(isBest ? "button.primary" : "button");
        _fight.Breathe(isBest ? 0.015f : 0);
        _fight.Show();
    }

    /// <summary>
    /// Hands over the lineup that Show has worked out, so the battle gets the same enemies as the
    /// card displays.
    /// </summary>
    public void OnPlayButton() => _menus.pvpScreenStateMachine.OnGoToBattle(_pvpEncounter, _enemyUnits, _enemyMachineOfWar);
    public void OnPublicProfile() => _menus.viewCommandExecutor.ShowPlayerProfilePopup(_pvpEncounter);

    protected override void Build()
    {
        // A card 320 wide leaves 292 between its edges, and the recommended one of 360 leaves 332.
        var width = RectTransform.SizeDelta.X - 2 * Edge;
        _stack = this.AsStack(Gap, "line");
        _stack.ChildAlignment = Align.UpperCenter;
        _plate = Panel("plate", this, Align.UpperCenter, 0, 0, width, 58).Flow();
        _chance = Text("", "heading.center", _plate, Align.MiddleCenter, 0, 0, width - 20, 48, Align.MiddleCenter);
        var seen = Shape.New<RectTransform>("Player", "", this).Size(width, FaceSize + 16).Tap(OnPublicProfile);
        _avatarPlace = At(Shape.New<RectTransform>("Avatar", "", seen), Align.MiddleCenter, 0, 0, FaceSize, FaceSize);
        _name = Text("", "heading.center", this);
        var facts = Row(this, 8);
        facts.ChildAlignment = Align.MiddleCenter;
        Sign("power", "gold", facts, 32).NameAtRest("UI/HeroDetailsScreen_Power_Tooltip_Title", "UI/HeroDetailsScreen_Power_Tooltip_Description");
        _power = Text("", "number", facts).In("gold").NameAtRest("UI/HeroDetailsScreen_Power_Tooltip_Title", "UI/HeroDetailsScreen_Power_Tooltip_Description");
        _position = Text("", "caption", facts).Explain("UI/PvP_OpponentPosition_Title", "UI/PvP_OpponentPosition_Description");
        var team = Row(this, 4).Tap(OnPublicProfile);
        // Level and rank hang below each picture and do not count for the row's own height. The
        // padding of 28 + 30 = 58 keeps room for them.
        team.Padding = new(0, 0, 0, LevelHeight + RankSize);
        team.ChildAlignment = Align.MiddleCenter;
        // Six places share the width, less 4 each for the gaps: 292 / 6 - 4 is about 44.7 on a
        // normal card.
        var size = width / (MaxDisplayUnits + 1) - 4;
        for (var i = 0; i <= MaxDisplayUnits; i++)
        {
            var face = Shape.New<Image>("Hero", "", team).Size(size, size);
            _frames.Add(Shape.New<Image>("Frame", "frame", face).Stretch(-3, -3, -3, -3));
            _team.Add(face);
            _levels.Add(Text("", "number.center", Panel("plate", face, Align.LowerCenter, 0, -LevelHeight, size, LevelHeight + 4), Align.MiddleCenter, 0, 0, size - 4, LevelHeight, Align.MiddleCenter));
            _ranks.Add(Sign("star", "gold", face, Align.LowerCenter, 0, -LevelHeight - RankSize, RankSize));
        }
        // Added after the pictures in the same row and with their size, so that it takes the place
        // of the hidden machine at the end.
        _noMachine = PowerBalance.CreateNoMachine(team, size, size);
        _plate.Explain(KalnLocalization.Tooltips.BattlePreviewPopup_EnemyPower);
        var stake = Row(this, 16).Explain(KalnLocalization.Tooltips.PvP_RatingPoints);
        stake.ChildAlignment = Align.MiddleCenter;
        Text("UI/PvP_Tooltip_RatingPoints_Title", "caption", stake);
        _gain = Text("", "title", stake).In("green+15");
        _loss = Text("", "heading", stake).In("enemy+35");
        // The action reads the card's fields at the tap, so a reused card starts the battle
        // against its current opponent.
        _fight = CostButton.Create("UI/PVP_Screen_Fight", "button", this, OnPlayButton, 0, 108);
    }
}
