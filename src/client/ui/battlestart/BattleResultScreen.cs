using System.Collections;
using Art;
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    public IMenu<BattleResultScreen> battleResult => field ??= Create<BattleResultScreen>();
}

/// <summary>The result of a campaign's battle.</summary>
/// <param name="Stars">The stars that were won; 0 for a defeat.</param>
/// <param name="LightningVictoryTurns">The number of turns for a quick victory; null when the victory was not quick enough.</param>
/// <param name="HasRetry">Whether the battle can be repeated. During the tutorial it can't: the player is led from battle to battle, and then home.</param>
/// <param name="Continue">Leaves the battle.</param>
/// <param name="EnemiesLeft">The number of enemies that were left after a defeat.</param>
/// <param name="Places">How many heroes could have fought.</param>
/// <param name="XpBonuses">What gives more experience at the moment, maybe only to some heroes.</param>
public sealed record CampaignBattleEnd(
    ICampaignProgression Campaign, int LocationIndex, int Stars, int? LightningVictoryTurns, List<UnitEndResult> Heroes, List<LootReward> Rewards,
    bool HasRetry, Action Continue, Action Retry, int EnemiesLeft = 0, int Places = 0, List<Modifier_UnitXp>? XpBonuses = null);

/// <summary>
/// The screen after a campaign's battle. After a victory it celebrates first, then shows the rewards and what they can be used for. After a defeat it shows without blame what helps most.
/// </summary>
public sealed class BattleResultScreen : PageScreen
{
    private const float HeroWidth = 172, HeroGap = 20, LootWidth = 152, LootGap = 12, StarSize = 124, FirstStar = 0.5f, NextStar = 0.28f, FirstXp = 0.7f, FirstLoot = 0.9f, NextLoot = 0.1f, HeadlineHeight = 230,
        Inner = 984, GroundShare = 0.34f;
    private const int Steps = 1, StepsAfterDefeat = 3, FewEnemies = 2, LastTips = 75;

    private CampaignBattleEnd _result = null!;
    private PageStage _stage = null!;
    private TextLabel _word = null!, _below = null!, _levelsAlone = null!, _upgradesLater = null!, _stepsTitle = null!;
    private RectTransform _starsRow = null!;
    private readonly RectTransform[] _stars = new RectTransform[CampaignProgression.MAX_STARS];
    private Fact _fallen = null!, _lightning = null!;
    private ColumnLayout _heroes = null!, _loot = null!;
    private WidgetList<RewardExtraWidget> _extras = null!;
    private SceneObject _extrasRow = null!;
    private WidgetList<HeroStepWidget> _steps = null!;
    private WidgetList<WhereToFindLocationWidget> _firstTip = null!, _tips = null!;
    private RelevantLiveEventsWidget _liveEvents = null!;
    private CampaignTokens _tokens = null!;
    private CanvasGroup _buttons = null!, _waysOn = null!;
    private Routine? _reveal;
    private SceneObject _cover = null!, _lootGroup = null!, _noLoot = null!, _stepsGroup = null!;
    private Button _map = null!;
    private CostButton _retry = null!, _next = null!, _retryFirst = null!;
    private Image _elite = null!;
    private int _lootCount;
    private bool _isXpFilling;

    /// <summary>Lets testers look through the advice for all battles.</summary>
    private SceneObject _tipsBrowser = null!;
    private TextLabel _tipsPlace = null!;
    private int _tipsIndex;

    /// <summary>The first battles are part of the tutorial, and their stars unlock nothing.</summary>
    private bool IsLesson => _result.LocationIndex < _result.Campaign.AMOUNT_OF_TUTORIAL_LEVELS;
    private bool IsWon => _result.Stars > 0;
    protected override string? Title => null;
    protected internal override bool HasBars => false;

    /// <summary>The battle's ambience goes on.</summary>
    protected internal override void PlayAmbience(SoundPlayer sounds) { }

    public void Show(CampaignBattleEnd result)
    {
        (_result, _tipsIndex) = (result, result.LocationIndex);
        FpsTracker.GetSingleton().BeginContext(IsWon ? "BES_V" : "BES_D");
        _stage.OpenToBattle();
        Show();
        Stop(_reveal);
        _reveal = Run(ShowButtonsLast());
        var sounds = SoundPlayer.Instance;
        sounds?.StopPlaying(SoundCategory.Ambience);
        if (IsWon)
        {
            sounds?.PlayWinJingle(result.Stars);
            sounds?.PlayWinMusic();
        }
        else
        {
            sounds?.StopPlaying(SoundCategory.Music);
            sounds?.PlayLoseJingle();
        }
        // Each star and reward makes a sound as it appears.
        if (sounds == null) return;
        if (!IsLesson) Run(Hear(FirstStar, result.Stars, NextStar, sounds.OnVictoryStar));
        Run(Hear(FirstLoot, _lootCount, NextLoot, sounds.OnBattleEndReward));
        if (result.Heroes.Exists(it => it.TotalXpGained > 0)) Run(HearXp(sounds));
    }

    /// <summary>Blocks taps until everything has appeared. Otherwise players who are still tapping at a falling enemy would open a reward or begin the next battle.</summary>
    private IEnumerator ShowButtonsLast()
    {
        AllowTaps(false);
        _cover.Transform.SiblingIndex = int.MaxValue;
        _buttons.Alpha = 0;
        yield return new WaitSeconds(MathF.Max(FirstXp + HeroResultWidget.SecondsOfXp, FirstLoot + _lootCount * NextLoot) - Motion.Usual);
        Tween.To(_buttons, () => _buttons.Alpha, alpha => _buttons.Alpha = alpha, 1f, Motion.Usual);
        yield return new WaitSeconds(Motion.Usual);
        AllowTaps(true);
    }

    /// <summary>The buttons look disabled until then, as the advice can be read before.</summary>
    private void AllowTaps(bool allow)
    {
        _cover.SetActive(!allow);
        _waysOn.Interactable = allow;
    }

    private static IEnumerator Hear(float after, int count, float step, Action sound)
    {
        yield return new WaitSeconds(after);
        for (var i = 0; i < count; i++)
        {
            sound();
            yield return new WaitSeconds(step);
        }
    }

    private IEnumerator HearXp(SoundPlayer sounds)
    {
        yield return new WaitSeconds(FirstXp);
        _isXpFilling = true;
        sounds.OnMeterFilling();
        yield return new WaitSeconds(HeroResultWidget.SecondsOfXp);
        EndXpSound();
    }

    private void EndXpSound()
    {
        if (!_isXpFilling) return;
        _isXpFilling = false;
        SoundPlayer.Instance?.StopMeter();
        SoundPlayer.Instance?.OnMeterFinishedFilling();
    }

    protected override void HideInternal()
    {
        EndXpSound();
        Stop(_reveal);
        if (_buttons != null)
        {
            _buttons.Alpha = 1;
            AllowTaps(true);
        }
        _liveEvents?.Hide();
        _stage?.ForgetBattle();
        base.HideInternal();
    }

    /// <summary>The back button does nothing: only the buttons of the screen lead on.</summary>
    public override void HandleOnBackButtonPressed() { }
    public override bool WouldUnregisterFromManagerIfBackButtonWerePressed() => false;

    protected override PageStage BuildStage()
    {
        // The headline and the stars stand where they cover no hero's face.
        var seen = Shape.New<RectTransform>("Seen", "", Head).Stretch(0, 0, 0, HeadlineHeight);
        seen.GetOrAddComponent<LayoutElement>().Ignore = true;
        return _stage = PageStage.Hall(seen, isApart: true);
    }

    protected override void Build()
    {
        Shade("up", "night/85", this, 0, 1490).Transform.SiblingIndex = 0;
        // The podium stands on dark ground, where the picture of the battle ends.
        var ground = Shade("down", "night", this).RectTransform;
        (ground.AnchorMax, ground.SiblingIndex) = (new(1, GroundShare), 0);
        var cover = Shape.New<HitArea>("Cover", "", this).Stretch();
        (cover.RaycastTarget, _cover) = (true, cover.SceneObject);
        _cover.SetActive(false);
        _word = Text("", "display", Head, Align.UpperCenter, 0, 10, 960, 160, Align.MiddleCenter).Rim(7);
        (_word.FontSize, _word.MinSize, _word.MaxSize) = (150, 90, 150);
        _below = Text("UI/BattleResult_NoBlame", "body.center", Head, Align.UpperCenter, 0, -150, 900, 44, Align.MiddleCenter).Rim();
        _starsRow = At(Shape.New<RectTransform>("Stars", "", Head), Align.UpperCenter, 0, -142, 560, StarSize);
        _starsRow.Tell(() => TooltipManager.ShowBattlePreviewPopup_Info(_starsRow.SceneObject, ArrowPosition.Up));
        for (var i = 0; i < _stars.Length; i++)
        {
            var size = i == 1 ? StarSize + 14 : StarSize - 14;
            // The place of a star that was not won.
            Sign("star", "ink/70", At(Shape.New<RectTransform>("Place", "", _starsRow), Align.MiddleCenter, (i - 1) * 142, i == 1 ? 8 : -10, size, size), Align.MiddleCenter, 0, 0, size + 4);
            var star = _stars[i] = At(Shape.New<RectTransform>($"Star{i}", "", _starsRow), Align.MiddleCenter, (i - 1) * 142, i == 1 ? 8 : -10, size, size);
            Light("gold/50", star, Align.MiddleCenter, 0, 0, size * 2, size * 2);
            Sign("star", "ink", star, Align.MiddleCenter, 0, 0, size + 16);
            Sign("star", "gold", star, Align.MiddleCenter, 0, 0, size - 6);
        }

        BuildInfo(() => TooltipManager.ShowBattlePreviewPopup_Info(InfoButton, ArrowPosition.Up));
        InfoButton.Name = "Info";

        var facts = At(Row(Head, 16), Align.LowerCenter, 0, 0, 900, 56);
        facts.ChildAlignment = Align.MiddleCenter;
        _elite = Sign("devil", "enemy+20", facts, 56);
        _fallen = Fact.Create("star", "gold", facts, it => TooltipManager.ShowBattlePreviewPopup_Info(it, ArrowPosition.Down));
        _lightning = Fact.Create("energy", "gold", facts, ExplainLightning);

        var sheet = Stack(Body, 20, "sheet");
        sheet.Padding = new(24, 24, 24, 24);
        _heroes = Grid(sheet, HeroWidth, HeroGap);
        _heroes.ChildAlignment = Align.UpperCenter;
        _levelsAlone = Text("UI/HeroDetailsScreen_LevelsAlone", "body.center", sheet);
        _upgradesLater = Text("", "body.center", sheet);
        _liveEvents = RelevantLiveEventsWidget.Create(sheet, Inner);
        var player = Menus.Player;
        _liveEvents.Init(player.LiveEventsProgression, player.HeroReleaseEventProgression, player.BattlePassProgression, player.FeatureUnlocker);
        var loot = Section("UI/BattleEndScreen_Rewards", sheet);
        _lootGroup = loot.SceneObject;
        _noLoot = Text("UI/BattleEndScreen_NoLoot", "body.center", loot).In("muted").SceneObject;
        _loot = Grid(loot, LootWidth, LootGap);
        var extras = Row(loot, 12);
        (_extrasRow, _extras) = (extras.SceneObject, new(this, extras));
        var steps = Stack(sheet, 10);
        (_stepsGroup, _waysOn) = (steps.SceneObject, steps.SceneObject.Add<CanvasGroup>());
        _stepsTitle = Text("", "heading", steps);
        (_firstTip, _steps, _tips) = (new(this, steps), new(this, steps), new(this, steps));
        var browser = Row(steps, 12);
        _tipsBrowser = browser.SceneObject;
        Act("", "button.icon", browser, () => BrowseTips(-1), "left").SceneObject.Name = "PreviousTips";
        _tipsPlace = Text("", "caption.center", browser).Grow();
        Act("", "button.icon", browser, () => BrowseTips(1), "right").SceneObject.Name = "NextTips";
        _tokens = CampaignTokens.Create(sheet, Inner);
        _tokens.Init(TooltipManager!);

        var buttons = Row(sheet, 16);
        _buttons = buttons.SceneObject.Add<CanvasGroup>();
        _map = Act("UI/BattleResult_Map", "button", buttons, GoToMap);
        _map.Get<LayoutElement>()!.PreferredHeight = 132;
        _retry = CostButton.Create("UI/BattleEndScreen_PlayAgain", "button", buttons, Retry, width: 290, height: 132);
        _next = CostButton.Create("UI/BattleEndScreen_Next", "button.primary", buttons, GoToNext, height: 132).Grow();
        _retryFirst = CostButton.Create("UI/BattleEndScreen_Retry", "button.info", buttons, Retry, height: 132).Grow();
        _next.Breathe(0.012f);
    }

    protected override void Fill()
    {
        var (campaign, index, isLevelHeard) = (_result.Campaign, _result.LocationIndex, false);
        _stage.Show([.. _result.Heroes.OrderBy(it => it.IsDead).Take(PageStage.MostHeroes).Select(it => (it.UnitId, it.IsDead))], IsWon ? Palette.Gold : Palette.Enemy);
        if (IsWon) _stage.Cheer();
        _word.Say(IsWon ? _result.LightningVictoryTurns != null ? "UI/BattleEndScreen_LightningVictory" : "UI/BattleEndScreen_Victory" : "UI/BattleEndScreen_Defeat");
        // It grows to its size: as the longest ones fill their place, they would be cut off while they shrink to it.
        _word.In(IsWon ? "gold" : "enemy+30").Pop(0.1f, 0.5f);
        _below.SceneObject.SetActive(!IsWon);
        if (_result.EnemiesLeft is > 0 and <= FewEnemies) _below.Say(_result.EnemiesLeft == 1 ? "UI/BattleResult_SoClose_One" : "UI/BattleResult_SoClose_Plural", ("COUNT", _result.EnemiesLeft));
        else _below.Say("UI/BattleResult_NoBlame");
        _starsRow.SceneObject.SetActive(IsWon && !IsLesson);
        // After a victory the stars explain themselves, so the info button is only for defeats.
        InfoButton.SetActive(!IsWon && !IsLesson);
        for (var i = 0; i < _stars.Length; i++)
        {
            _stars[i].SceneObject.SetActive(i < _result.Stars);
            if (i < _result.Stars) _stars[i].Pop(FirstStar + i * NextStar, 2.4f);
        }
        _elite.SceneObject.SetActive(campaign.CampaignType.IsElite());
        _fallen.SceneObject.SetActive(IsWon);
        if (IsLesson) _fallen.Say(false, "UI/BattleResult_Stars_From", ("BATTLE", campaign.AMOUNT_OF_TUTORIAL_LEVELS + 1));
        else if (IsWon) _fallen.Say(_result.Stars == CampaignProgression.MAX_STARS, $"UI/BattleResult_Stars_{_result.Stars}");
        _lightning.SceneObject.SetActive(_result.LightningVictoryTurns != null);
        _lightning.Say(true, () => KalnLocalization.Ui.BattlePreviewPopup_LightningVictory(_result.LightningVictoryTurns ?? 0));

        // All heroes get the same height. When one of them has more to tell, all are higher.
        var gains = _result.Heroes.ConvertAll(it => HeroResultWidget.GainsOf(it, Menus.Player));
        var heroHeight = HeroResultWidget.HeightOf(gains.Exists(it => it.IsUseful) || _result.Heroes.Exists(it => HeroResultWidget.HasRisenForRank(it, Menus.Player)));
        // All heroes stand in one row.
        var heroWidth = _heroes.LeastWidth = MathF.Min(HeroWidth, MathF.Floor((Inner + HeroGap) / Math.Max(1, gains.Count) - HeroGap));
        WidgetList<HeroResultWidget> heroes = new(this, _heroes, heroWidth, HeroResultWidget.HeightOf(false));
        var open = LevelGains.FindOpen(_result.Heroes.Zip(gains).Where(it => it.Second.HasUpgrades).Select(it => it.First.UnitModel!), Menus.Player);
        foreach (var (hero, gain) in _result.Heroes.Zip(gains))
            heroes.Add().Size(heroWidth, heroHeight).Show(hero, gain, open.GetValueOrDefault(hero.UnitId), hero.UnitModel is { } unit && _result.XpBonuses.CanApply(unit.GetProperties()), FirstXp, HearLevel, canGoHome: !IsLedToNext);
        // In the first battles the levels stand alone and are written larger, as players see them for the first time.
        _levelsAlone.SceneObject.SetActive(IsWon && IsLesson && gains.Exists(it => it.HasUpgrades));
        // In the tutorial players read that there are upgrades, but can't go there yet.
        _upgradesLater.Say("UI/BattleResult_UpgradesLater", ("BATTLE", campaign.AMOUNT_OF_TUTORIAL_LEVELS));
        _upgradesLater.SceneObject.SetActive(IsWon && IsLedToNext && gains.Exists(it => it.HasUpgrades));
        // Only a victory brings points for the battle pass.
        _liveEvents.HasPassPoints = IsWon;
        _liveEvents.Show(campaign.CampaignType.ToGameMode(), true, RelevantLiveEventsWidget.Context.BattleScreen);
        _noLoot.SetActive(_result.Rewards.Count == 0);
        var loot = _result.Rewards.Sum();
        _lootCount = loot.Count;
        var tiles = RewardRow.Begin(this, _loot, loot.Count, LootWidth, Inner);
        foreach (var (i, reward) in loot.Index())
        {
            var tile = tiles.Add();
            // When the hero itself is among the rewards, its shards need no progress bar.
            var comes = loot.Exists(it => it.Reward?.IsHeroReward() == true && it.Reward.Id == reward.Reward?.Id);
            tile.Show(reward, new() { ShowLockedUnitAnimatedShardsProgressBar = !comes, SaysName = RewardWidget.IsNameable(reward.Reward) });
            tile.Arrive(FirstLoot + i * NextLoot);
        }
        // Rewards that come only from an extra source are among the tiles already. Listed again, they would look like two rewards.
        var extras = loot.GetExtras().Where(it => it.Part.Amount < it.Reward.Amount).ToList();
        _extrasRow.SetActive(extras.Count > 0);
        foreach (var (reward, part) in extras) _extras.Add().Show(reward, part, part.Source == LootSource.LightningVictory ? ExplainLightning : null);
        // The line with the extras tells what the quick victory brought.
        if (extras.Exists(it => it.Part.Source == LootSource.LightningVictory)) _lightning.SceneObject.SetActive(false);
        // Nothing helps as much as filling the free places with heroes that stayed at home.
        var isIncomplete = !IsWon && _result.HasRetry && _result.Heroes.Count < _result.Places;
        if (isIncomplete)
            _firstTip.Add().ShowDefeatTip(new() { Text = HudTexts.Format("UI/BattleResult_TakeAll", _result.Heroes.Count, _result.Places), Icon = "people" }, null);
        var most = IsWon ? Steps : isIncomplete ? StepsAfterDefeat - 1 : StepsAfterDefeat;
        var tips = IsWon ? [] : Menus.Player.DefeatTipsUtilUtil.GetDefeatTips(new(_tipsIndex, campaign.CampaignType, campaign.CampaignId));
        var count = Math.Max(1, most - tips.Count);
        // After a victory the large button may lead to one of these heroes already. What that hero still lacks gets a line all the same.
        var wanted = IsWon && LeadsToHero ? Menus.visualQuery.HeroAfterBattle : null;
        var steps = HeroStep.Find(Menus.Player, _result.Rewards, count + 1, [.. _result.Heroes.Select(hero => hero.UnitId)]).Where(step => !step.IsReady || step.UnitId != wanted).Take(count).ToList();
        // When the tips for this campaign fill the list already, only improvements that are possible at once get a line.
        if (tips.Count >= most) steps.RemoveAll(step => !step.IsReady);
        // In the tutorial players can read the advice, but can't follow it yet.
        if (!_result.HasRetry)
        {
            steps.Clear();
            tips.RemoveAll(tip => !string.IsNullOrEmpty(tip.GoToLink));
        }
        var isBrowsed = !IsWon && _result.HasRetry && Menus.Settings.IsCheatModeEnabled();
        _tipsBrowser.SetActive(isBrowsed);
        _tipsPlace.Text = $"{campaign.CampaignId} {campaign.CampaignType} {_tipsIndex + 1}";
        _stepsGroup.SetActive(isIncomplete || isBrowsed || steps.Count + tips.Count > 0);
        // After a defeat advice takes the place of the rewards.
        _lootGroup.SetActive(_result.Rewards.Count > 0 || IsWon || !_stepsGroup.ActiveSelf);
        _stepsTitle.Say(!IsWon ? "UI/BattleResult_HelpsMost" : steps.Exists(step => step.IsReady) ? "UI/BattleResult_Possible" : steps.Exists(step => step.CameNearer) ? "UI/BattleResult_Nearer" : "UI/BattleResult_NextGoal");
        foreach (var step in steps) _steps.Add().Show(step, GoTo);
        foreach (var tip in tips) _tips.Add().ShowDefeatTip(tip, _result.Continue);
        _tokens.Show(campaign.GetTokenProgression(index));
        _tokens.Guard(_retry, "button");
        _tokens.Guard(_retryFirst, "button.info");

        Cost cost = Cost.Energy(campaign.GetCampaignBattle(index)!.staminaCost, () => campaign.HasStaminaToPlayCampaignBattle(index));
        _retry.SceneObject.SetActive(IsWon && _result.HasRetry);
        _retry.Words.Say(_result.Stars == CampaignProgression.MAX_STARS ? "UI/BattleEndScreen_PlayAgain" : "UI/BattleEndScreen_Retry");
        _retry.Show(cost);
        _retryFirst.SceneObject.SetActive(!IsWon);
        _retryFirst.Show(cost);
        _next.SceneObject.SetActive(IsWon);
        if (wanted != null) _next.Words.Say("UI/BattleResult_ToHero", ("NAME", KalnLocalization.Units.UnitShortNameTerm(wanted)));
        else _next.Words.Say(HasNext && (_result.HasRetry || IsLedToNext) ? "UI/BattleEndScreen_Next" : "UI/BattleEndScreen_Continue");
        _next.Show();
        // Players who are led on come into the next battle at once, and others see what awaits them there.
        _next.GetOrAddComponent<ChosenFirst>().Enabled = IsLedToNext;
        _map.SceneObject.SetActive(_result.HasRetry ? !IsWon || HasNext || wanted != null : !IsWon && !cost.IsThere);
        _map.GetInChildren<TextLabel>(inactive: true)[0].Say(LeadsToHero && !IsWon ? "UI/BattleResult_Hero" : "UI/BattleResult_Map");

        // Several heroes reach a level together, and one sound is enough.
        void HearLevel()
        {
            if (!isLevelHeard) SoundPlayer.Instance?.OnHeroLevelUp();
            isLevelHeard = true;
        }
    }

    /// <summary>A player who went into battle for something that a hero lacks returns to that hero, not to the map.</summary>
    private bool LeadsToHero => Menus.visualQuery.PeekInitialScreenAfterLoading(inhibitOpeningQuestScreen: true) == InitialScreenAfterLoading.HeroDetails;

    /// <summary>The first battles follow each other directly, without a return home.</summary>
    private bool IsLedToNext => HasNext && !_result.HasRetry && NextLocation < _result.Campaign.AMOUNT_OF_TUTORIAL_LEVELS;

    private bool HasNext => !LeadsToHero && NextLocation < _result.Campaign.GetNumberOfLocations();

    /// <summary>The next battle that was never won. When all later ones are won, the battle after this one.</summary>
    private int NextLocation
    {
        get
        {
            var (campaign, next) = (_result.Campaign, _result.LocationIndex + 1);
            var open = next;
            while (open < campaign.GetNumberOfLocations() && campaign.HasWonLocation(open)) open++;
            return open < campaign.GetNumberOfLocations() ? open : next;
        }
    }

    private void ExplainLightning(SceneObject it) => TooltipManager?.ShowTitleDescription(
        it, ArrowPosition.Down, (title, text) => KalnLocalization.Tooltips.LightningVictory(title, text, _result.LightningVictoryTurns ?? 0));

    private void BrowseTips(int by)
    {
        _tipsIndex = Math.Clamp(_tipsIndex + by, 0, LastTips);
        Refresh();
    }

    private void Retry() => _result.Retry();

    private void GoToMap()
    {
        // The player has chosen the map and not the hero's page, which would otherwise open after the battle.
        if (IsWon && LeadsToHero) Menus.visualQuery.ClearOverrideTargetMenuWhenGoingBackToMeta();
        _result.Continue();
    }

    private void GoToNext()
    {
        var (campaign, next) = (_result.Campaign, NextLocation);
        // Players who go from battle to battle seldom see the home screen, where they would learn what a new power level unlocks. So it is shown here.
        if (HasNext && _result.HasRetry)
            Menus.AfterVictory = () => ViewCommandExecutor.GoOnAfterPowerLevel(() => ViewCommandExecutor.ShowCampaignBattlePreviewPopup(campaign.CampaignId, next, campaign.CampaignType));
        _result.Continue();
    }

    private void GoTo(HeroStep step)
    {
        Menus.visualQuery.OverrideTargetMenuWhenGoingBackToMeta(InitialScreenAfterLoading.HeroDetails, step.UnitId, false);
        Menus.StepAfterBattle = step;
        _result.Continue();
    }
}

/// <summary>A hero after a battle, with the experience that was gained.</summary>
public sealed class HeroResultWidget : PoolableWidget
{
    private Image _face = null!, _frame = null!;
    private SceneObject _light = null!, _fallen = null!, _coming = null!;
    private TextLabel _level = null!, _gain = null!, _next = null!;
    private UpgradePlaces _upgrades = null!;
    private RectProgressBar _bar = null!;
    private IUnitModel? _unit;

    private const int MostUpgrades = 4;

    /// <summary>How long the bar takes for the experience that most heroes gain.</summary>
    internal const float SecondsOfXp = 1.2f;

    internal static float HeightOf(bool hasGains) => hasGains ? 322 : 282;

    /// <summary>What the levels gained in the battle have unlocked for a hero.</summary>
    internal static LevelGains GainsOf(UnitEndResult result, UserProgression player) => result.UnitModel is { } unit && result.XpAfter.CurrentLevel > result.XpBefore.CurrentLevel
        ? LevelGains.Find(unit, player, result.XpBefore.CurrentLevel, result.XpAfter.CurrentLevel) : default;

    /// <summary>
    /// Whether a hero has gained a level but needs the next rank before levels are useful again. Only then the rank is named; a padlock would wrongly tell that experience does not count.
    /// </summary>
    internal static bool HasRisenForRank(UnitEndResult result, UserProgression? player) => result.UnitModel is { } unit && result.XpAfter.HasNextLevel
        && result.XpBefore.CurrentLevel != result.XpAfter.CurrentLevel && !unit.IsMaxRank() && !LevelGains.FindNext(unit, player).IsUseful
        // The new level must not have opened upgrades of the current rank: those come first.
        && !LevelGains.Find(unit, player!, default, result.XpAfter.CurrentLevel).HasUpgrades;

    /// <param name="open">The upgrades that can be applied to the hero now, if its new level has opened any.</param>
    /// <param name="hasXpBonus">Whether something gives the hero more experience at the moment.</param>
    /// <param name="after">The seconds for which the widget shows the state before the battle.</param>
    /// <param name="onCelebrated">Called when the hero reaches a new level.</param>
    public void Show(UnitEndResult result, LevelGains gains, IReadOnlyList<LevelGains.Place>? open, bool hasXpBonus, float after, Action onCelebrated, bool canGoHome)
    {
        var xp = result.XpAfter;
        _unit = result.UnitModel;
        _face.RaycastTarget = _unit != null;
        _face.Sprite = RewardWidget.PictureOf(result.UnitId);
        _face.Color = result.IsDead ? new(0.42f, 0.46f, 0.6f) : Color.White;
        _fallen.SetActive(result.IsDead);
        ShowXp(result.XpBefore);
        // Tells what the next useful level brings: otherwise the bar would seem to fill for nothing.
        var coming = result.UnitModel is { } unit && xp.HasNextLevel ? LevelGains.FindNext(unit, Player) : default;
        var waitsForStar = result.UnitModel is { } hero && !xp.HasNextLevel && KalnHeroDetailsScreen.HasMoreLevelsOncePromoted(hero, Player.UnitProgression);
        var waitsForRank = result.UnitModel != null && xp.HasNextLevel && !coming.IsUseful;
        var hasRisenForRank = HasRisenForRank(result, Player);
        var (term, values) = hasRisenForRank ? ("UI/BattleEndScreen_Next_AtRank", [("RANK", KalnLocalization.Units.RankNameTerm(result.UnitModel!.GetRank() + 1))])
            : xp.HasNextLevel ? ("UI/BattleEndScreen_Next_Level", [("LEVEL", coming.Level)])
            : waitsForStar ? LevelGains.StarWords(result.UnitModel!, Player) : (TermOf(KalnLocalization.Ui.BattleEndScreen_MaxLevelReached), ((string, object?)[])[]);
        _next.Say(term, values);
        // In one line the text would be too small to read.
        (_next.Wrap, _next.RectTransform.SizeDelta) = (hasRisenForRank, new(_next.RectTransform.SizeDelta.X, hasRisenForRank ? 68 : 32));
        Celebrate(false);
        _bar.Speed = 1;
        _gain.Say(result.TotalXpGained > 0 ? "UI/BattleEndScreen_UnitXpGained" : waitsForStar ? TermOf(KalnLocalization.Ui.BattleEndScreen_MaxLevelReached) : "", ("XP_GAINED", result.TotalXpGained)).In(hasXpBonus ? "green+25" : "muted+20");
        if (result.XpBefore.CurrentLevel == xp.CurrentLevel) _bar.AnimateToValue(ShareOf(xp), delay: after);
        else
        {
            // The bar takes the same time for any number of levels.
            _bar.Speed = Math.Max(1, xp.CurrentLevel.GetValue() - result.XpBefore.CurrentLevel.GetValue());
            RiseTo(result.XpBefore.CurrentLevel + 1, after);
        }

        void RiseTo(Level level, float delay = 0) => _bar.AnimateToValue(_bar.MaxValue, () =>
        {
            var isLast = level >= xp.CurrentLevel;
            ShowXp((isLast ? xp : result.XpBefore with { CurrentLevel = level }) with { CurrentXp = 0 });
            _level.Transform.Parent!.Pop(from: 1.8f);
            SoundPlayer.Instance?.OnMeterFilledUp();
            if (!isLast)
            {
                RiseTo(level + 1);
                return;
            }
            Celebrate(true);
            onCelebrated();
            _bar.Speed = 1;
            _bar.AnimateToValue(ShareOf(xp));
        }, delay: delay);

        void Celebrate(bool isCelebrated)
        {
            _frame.Style(isCelebrated ? "frame.highlight" : "frame.own");
            _light.SetActive(isCelebrated);
            // More upgrades would be too small to be recognised.
            _upgrades.Show(isCelebrated ? open : null, RectTransform.SizeDelta.X, isMarked: canGoHome, MostUpgrades);
            // When the new level unlocks nothing, the next one that does is announced.
            var hasNews = isCelebrated && gains.IsUseful;
            _coming.SetActive(!hasNews && result.UnitModel != null && (!waitsForRank || hasRisenForRank));
            if (!hasNews) return;
            var (news, amounts) = open != null ? LevelGains.TellReady(open) : gains.Headline;
            _gain.Say(news, amounts).In(open?.Any(place => place.IsReady) == false ? "muted+30" : "gold").Pop();
        }
        this.Explain(rows =>
        {
            rows.AddTitle(KalnLocalization.Units.UnitShortNameTerm(result.UnitId)).AddSeparator();
            // After reading of new upgrades, players want to know where to find them.
            if (gains.HasUpgrades && canGoHome) rows.AddDescription(text => text.Show("UI/BattleEndScreen_LevelUp_Where"));
            gains.Explain(rows);
            coming.Explain(rows);
            if (waitsForRank) rows.AddInfo(text => text.Show("UI/BattleEndScreen_Next_Rank"));
            if (waitsForStar) rows.AddInfo(text => text.Show("UI/BattleEndScreen_LevelLimit_Tooltip")).AddInfo(text => text.Show(term, values));
            if (xp.HasNextLevel) rows.AddInfo(text => text.Show("UI/UnitXp_Tooltip_XpNeeded", ("XP_UNTIL_NEXT_LVL", xp.MaxXpForLevel - xp.CurrentXp)));
            if (result.IsDead) rows.AddInfo("UI/BattleEndScreen_Fallen_Tooltip", textColor: Theme.Color("enemy+30"));
            rows.AddDescription(text => text.Show("UI/UnitXp_Tooltip_Campaign"));
        });
    }

    private void ShowXp(UnitXp xp)
    {
        _level.Text = $"{xp.CurrentLevel}";
        _bar.Init(Math.Max(1, xp.MaxXpForLevel), updateText: false);
        _bar.ImmediatelySetValue(ShareOf(xp));
    }

    /// <summary>After the last level the bar stays full.</summary>
    private static int ShareOf(UnitXp xp) => xp.HasNextLevel ? xp.CurrentXp : 1;

    protected override void Build()
    {
        var size = RectTransform.SizeDelta.X;
        _light = Light("gold/45", this, Align.UpperCenter, 0, 80, size * 1.9f, size * 1.9f).SceneObject;
        _face = Picture(null, this, Align.UpperCenter, 0, 0, size, size);
        _face.Tell(() => TooltipManager?.ShowBattlePreviewPopup_EnemyInfo(_face.SceneObject, _unit!, null));
        _frame = Shape.New<Image>("Frame", "frame.own", _face).Stretch(-4, -4, -4, -4);
        _fallen = Sign("wound", "enemy+30", _face, Align.MiddleCenter, 0, 0, 80).SceneObject;
        _level = Text("", "number.center", Panel("plate", _face, Align.UpperRight, 10, 10, 76, 66), Align.MiddleCenter, 0, 0, 70, 44, Align.MiddleCenter);
        _bar = RectProgressBar.Create(this, Align.UpperCenter, 0, -size - 14, size, 18, "bar.fill");
        _gain = Text("", "number.center", this, Align.UpperCenter, 0, -size - 36, size + 10, 40, Align.MiddleCenter);
        (_gain.MinSize, _gain.MaxSize) = (18, 38);
        _next = Text("", "caption.center", this, Align.UpperCenter, 0, -size - 76, size + 10, 32, Align.UpperCenter).In("muted+20");
        (_next.MinSize, _next.MaxSize) = (16, _next.FontSize);
        _coming = _next.SceneObject;
        _upgrades = At(UpgradePlaces.Create(this, 68), Align.UpperCenter, 0, -size - 80, size, 68);
    }
}

/// <summary>Tells how much of the amount on a reward's card came in addition to the usual one, and why. A tap explains it.</summary>
public sealed class RewardExtraWidget : PoolableWidget
{
    private Image _sign = null!, _picture = null!;
    private TextLabel _text = null!;
    private Action? _onTap;

    /// <param name="onTap">Called on a tap; null to explain what such extras are.</param>
    public void Show(Reward reward, LootPart part, Action<SceneObject>? onTap = null)
    {
        _sign.Sprite = Theme.Icon(part.Sign);
        _text.Say("UI/Reward_Included", ("SOURCE", KalnLocalization.Ui.BattlePreviewPopup_LootTooltip_Title_Term(part.Source, part.Data)), ("AMOUNT", Numbers.Write(part.Amount)));
        _picture.Sprite = RewardKinds.Of(reward).Look(reward, Player).Picture;
        _onTap = () =>
        {
            if (onTap != null) onTap(SceneObject);
            else TooltipManager?.ShowTitleDescription(
                SceneObject, ArrowPosition.Down, (title, text) =>
                {
                    KalnLocalization.Ui.BattlePreviewPopup_LootTooltip_Source_Title(title, part.Source, null, part.Data);
                    KalnLocalization.Ui.BattlePreviewPopup_LootTooltip_Source_Description(text, part.Source, null, part.Data, 0);
                });
        };
    }

    protected override void Build()
    {
        var row = this.AsRow(10, "pill");
        row.Padding = new(14, 18, 6, 6);
        _sign = Sign("energy", "gold", row, 34);
        _text = Text("", "body", row);
        _picture = Picture(null, row, Align.MiddleCenter, 0, 0, 40, 40).Flow();
        this.Tell(() => _onTap?.Invoke());
    }
}
