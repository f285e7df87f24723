/*
 * Provides the pages for the battles against waves and for the treasure beach, and a developer
 * page that opens them in prepared states. Both screens derive from ATrackScreen and answer its
 * questions from the player's progression. Their GetTiers turns model tiers into TrackTier and
 * TrackBattle entries, whose callbacks lead to a battle preview through ViewCommandExecutor. The
 * waves screen adds a level bar and a present button, built in BuildMore and updated in FillMore;
 * a waiting present or an unclaimed level holds back the next battle. Progress lives in the
 * progressions, and the screens themselves keep only widgets and one flag.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.Pieces;

namespace KalnClient;

public sealed partial class MenuSystems
{
    /// <summary>
    /// Screens are made by navigation, unlike the popups, which come from Create; here too the
    /// first access makes the one that is reused.
    /// </summary>
    public IMenu<WavesScreen> wavesScreen => field ??= navigation.CreateMenu<WavesScreen>();
    public IMenu<TreasureBeachScreen> treasureBeachScreen => field ??= navigation.CreateMenu<TreasureBeachScreen>();
}

/// <summary>The page of the battles against waves. Defeated waves fill a chest, which has to be collected before the next battle.</summary>
[Route(ScreenType.Waves)]
public sealed class WavesScreen : ATrackScreen
{
    /// <summary>
    /// Used for the button and for HeightAboveList, which must agree or the list would not begin
    /// where the button ends.
    /// </summary>
    private const float PresentHeight = 92;

    private ProgressBarWithClaimableChestReward _level = null!;
    private Button _present = null!;
    /// <summary>
    /// Set when the page opens from hidden, and used up by the first frame in which the page is on
    /// top.
    /// </summary>
    private bool _isPresentDue;

    private IWavesProgression Waves => Player.WavesProgression;

    protected override string Name => "UI/GameMode_Screen_Waves_Title";
    protected override string Slogan => "UI/Waves_Slogan";
    protected override string Description => "UI/WavesGameMode_Description";
    protected override string Land => "mars";
    protected override Color Haze => Color.Rgb(0x5A4458);
    protected override string Keeper => "vharrIxaleth";
    protected override int TrackCount => Waves.GetNumberOfTracks();
    protected override int LastSelectedTrack { get => Waves.GetLastSelectedTrackIndex(); set => Waves.SetLastSelectedTrack(value); }
    protected override IAbstractStaminaProgression Tokens => Waves.GetBattleTokenProgression();
    protected override ATokenWidgetVisuals CreateTokenVisuals() => new WavesTokenWidgetVisuals();
    protected override string GetGrandAllianceId(int track) => Waves.GetGrandAllianceId(track);
    /// <summary>
    /// The var pattern only names the value and matches null too. The hero is featured while a tier
    /// on some track can still bring its shards; a null hero gives null on either branch.
    /// </summary>
    protected override string? FeaturedHeroId => Waves.GetFeaturedHeroId() is var hero && Enumerable.Range(0, TrackCount).SelectMany(Waves.GetTiers).Any(tier => Brings(tier, hero)) ? hero : null;
    protected override string? TutorialId => Player.FeatureUnlocker.GetGlobalTutorials()?.AfterOpeningWaves;
    /// <summary>
    /// Counted for the tier now open on the track, since the power a hero needs depends on the
    /// tier.
    /// </summary>
    protected override int CountHeroes(int track) => Waves.GetUnitIdsOfHeroesWithEnoughPowerToPlayTier(track, GetOpenTier(track)).Count;
    protected override int LeastHeroes => Waves.GetRequiredUnitAmountToPlayTier();
    /// <summary>
    /// With the present showing, 410 + 92 + 16 makes 518. It reads the button itself, so BuildMore
    /// must have run, and the value is right only after FillMore has switched the button.
    /// </summary>
    protected override float HeightAboveList => _present.SceneObject.ActiveSelf ? 410 + PresentHeight + 16 : 410;

    /// <summary>Whether a hero of the last battle can still be honoured with a present.</summary>
    private bool HasPresent => Player.FeatureUnlocker.HasUnlockedHonorYourHeroes() && Waves.HasUnclaimedRewardsOfHonorYourHeroes();
    /// <summary>
    /// FindIndex gives -1 when no tier is open or repeatable, and Max turns that into the first
    /// tier. Completed, completed, open gives 2; all completed gives 0.
    /// </summary>
    private int GetOpenTier(int track) => Math.Max(0, Waves.GetTiers(track).FindIndex(tier => tier.Status is WaveStatus.Open or WaveStatus.Repeatable));

    protected override void SetWhereToFindSourceForNextBattle(WhereToFindSource source) => Waves.SetWhereToFindSourceForNextBattle(source);
    protected override void HandleOnHeroRestrictionTapped(SceneObject anchor) =>
        TooltipManager.ShowCharacterRestrictionForWavesBattle(anchor, Player.UnitProgression, Waves, Track, GetOpenTier(Track), ArrowPosition.Up);

    public override void Show()
    {
        // Must be read before base.Show, after which the page no longer counts as hidden.
        var isNew = IsHidden();
        Player.FeatureUnlocker.TryMark(Seen.WavesScreenAtLeastOnce);
        base.Show();
        // The combining assignment keeps a present that is still due when Show is called again on
        // a visible page, and such a call does not make a new one due.
        _isPresentDue |= isNew;
    }

    protected override void OnFrame()
    {
        // Waits while something else lies over the page, so the present does not open on top of
        // another popup.
        if (!_isPresentDue || !IsOnTop) return;
        // Cleared before the check, so the popup opens by itself at most once per opening of the
        // page, even if the player leaves the present unclaimed. The button remains for later.
        _isPresentDue = false;
        if (HasPresent) Honour();
    }

    private void Honour() => ViewCommandExecutor.ShowHonorYourHeroesPopupIfNecessary(Menus.Refresh);

    protected override void BuildMore(EngineObject parent)
    {
        // The callback for the chest's content takes the id of the next chest for granted and
        // throws without one, so it may run only while there is a next chest.
        _level = ProgressBarWithClaimableChestReward.Create(
            parent, "UI/Waves_Level", "UI/Waves_Level_Text", "UI/Waves_Level_Missing", LogTopic.Waves, () => ViewCommandExecutor.ShowGenericChestContentPopup(Waves.GetChestIdForNextQuestLevelUp()!.Value), ViewCommandExecutor.ClaimWavesLevelUp);
        // The rows are put together at the tap, so they follow the track selected at that moment.
        _level.TellAtRest(() =>
        {
            var rows = new DynamicTooltipDefinition().AddTitle("UI/Waves_Level").AddSeparator().AddDescription(text => text.Show("UI/Waves_Level_Text")).AddSeparator();
            foreach (var tier in Waves.GetTiers(Track))
            {
                var points = tier.Battles.SelectMany(battle => battle.Waves).Select(PointsOf).ToList();
                // Min and Max throw on an empty list, hence the check for a tier without waves.
                // Waves worth 10, 10 and 25 points give the range from 10 to 25.
                if (points.Count > 0) rows.AddInfo(text => text.Show("UI/Waves_Level_Points", ("TIER", KalnLocalization.Waves.TierTitleTerm(tier.Index)), ("POINTS", HudTexts.Range(points.Min(), points.Max()))));
            }
            TooltipManager?.ShowDynamicTooltip(_level.SceneObject, ArrowPosition.Down, rows, replaceExistingTooltip: true);
        });
        _present = Pieces.Act("UI/HonorYourHeroes_Waiting", "button.green", parent, Honour, "gift").Size(0, PresentHeight);
    }

    protected override void FillMore()
    {
        _present.SceneObject.SetActive(HasPresent);
        var chest = Waves.GetChestIdForNextQuestLevelUp();
        // The experience needed is null at the highest level, and the chest type is null when no
        // chest follows.
        ChestLevel level = new(
            Waves.GetCurrentLevel().GetValue(), Waves.GetXpOfCurrentLevel(), Waves.HasNextLevel() ? Waves.GetXpNeededForLevelUp() : null, chest,
            chest is { } id ? Player.productsProgression.GetChestType(id) : null, Waves.HasPendingLevelUp());
        // The experience from the last battle is first left out, so that the player sees the bar grow.
        if (Waves.GetXpGainedFromLastCompletedLocation() is > 0 and var gained) _level.Show(level with { CurrentXp = Math.Max(0, level.CurrentXp - gained) });
        // The second Show brings the true value. With 120 experience of which 30 are new, the bar
        // goes from 90 to 120; with only 10 in a level just begun, it starts at 0 and not at -20.
        _level.Show(level);
        // Comes after both calls of Show, or the gain would be lost; without it, each later
        // filling would play the growth again.
        Waves.ClearXpGainedFromLastCompletedLocation();
    }

    /// <summary>
    /// A locked tier names the tier before it as its condition, with the power if one is needed.
    /// The first tier has none before it, so even when locked it shows only the power text. Each
    /// reward carries the index of its wave. Health and damage are 0, as battles against waves
    /// carry no damage over. IsRepeatable is passed separately because StateOf turns both Open and
    /// Repeatable into Ready.
    /// </summary>
    protected override List<TrackTier> GetTiers(int track) => Waves.GetTiers(track).ConvertAll(tier => new TrackTier(
        KalnLocalization.Waves.TierTitleTerm(tier.Index),
        tier is { Status: WaveStatus.Locked, Index: > 0 }
            ? (tier.RequiredHeroPower == 0 ? "UI/Waves_OpensAfter" : "UI/Waves_OpensAfter_Power",
                [("TIER", HudTexts.Get(KalnLocalization.Waves.TierTitleTerm(tier.Index - 1))), ("POWER", Numbers.Write(tier.RequiredHeroPower))])
            : tier.RequiredHeroPower == 0 ? ("UI/Waves_AnyPower", []) : ("UI/Waves_PowerNeeded", [("POWER", Numbers.Write(tier.RequiredHeroPower))]),
        StateOf(tier.Status), Brings(tier, tier.UnlockTeaserHeroId) ? tier.UnlockTeaserHeroId : null,
        tier.Battles.ConvertAll(battle => new TrackBattle(
            battle.Index + 1, (KalnLocalization.Waves.BattleTitleTerm(battle.Index), []), ("UI/WavesGameMode_WavesAmount", [("WAVES", battle.Waves.Count), ("POINTS", battle.Waves.Sum(PointsOf))]), StateOf(battle.Status), 0, 0,
            [.. battle.Waves.SelectMany((wave, i) => wave.OneTimeRewards.Select(reward => ((int?)i, reward)))], () => Fight(tier.Index, battle.Index), OnCheatToBattle(tier.Index, battle.Index))
            { IsRepeatable = battle.Status == WaveStatus.Repeatable }))
        { LockedTerm = TermOf(KalnLocalization.Flyouts.ClearPreviousTreasureBeachEncounter), OnCheatToBattle = OnCheatToBattle(tier.Index) });

    protected override void CheatToBattle(int tier, int battle) => ViewCommandExecutor.CheatWavesState(Track, tier, battle);

    /// <summary>Whether the tier can still bring shards of the hero. The last battle can be won again and again, but most shards come only once.</summary>
    private static bool Brings(IWavesTierModel tier, string? hero) => tier.Battles.SelectMany(battle => battle.Waves)
        .Any(wave => wave.OneTimeRewards.Exists(it => !it.IsAlreadyCollected && IsShardOf(it.Reward, hero)) || wave.RegularRewards.Exists(it => IsShardOf(it, hero)));

    /// <summary>The points that a victory over the wave adds to the chest.</summary>
    private static int PointsOf(IWavesWaveModel wave) => wave.RegularRewards.Sum(it => it.Reward?.IsWavesXp() == true ? it.Reward.Amount : 0);

    /// <summary>
    /// A tap does one thing only: honour a hero, open the preview, or point at the level bar. After
    /// a present or a claim the player has to tap the battle again.
    /// </summary>
    private void Fight(int tier, int battle)
    {
        // The present would be lost at the end of the next battle, so it comes first.
        if (HasPresent) Honour();
        else if (!Waves.HasPendingLevelUp()) ViewCommandExecutor.ShowWavesBattlePreviewPopup(Track, tier, battle);
        else FlyoutManager.ShowGenericMessage(KalnLocalization.Flyouts.WavesClaimLevelUpFirst, _level.SceneObject);
    }

    /// <summary>
    /// Open and Repeatable both fall to the default, and so would a status added later, which would
    /// then count as playable.
    /// </summary>
    private static RoadState StateOf(WaveStatus status) => status switch { WaveStatus.Completed => RoadState.Done, WaveStatus.Locked => RoadState.Locked, _ => RoadState.Ready };
}

/// <summary>The page of the treasure beach: chests whose guards keep their damage from battle to battle.</summary>
[Route(ScreenType.TreasureBeach)]
public sealed class TreasureBeachScreen : ATrackScreen
{
    private ITreasureBeachProgression Beach => Player.TreasureBeachProgression;

    protected override string Name => "UI/GameMode_Screen_TreasureBeach_Title";
    protected override string Slogan => "UI/TreasureBeach_Slogan";
    protected override string Description => "UI/TreasureBeach_Description";
    protected override string Land => "sand";
    protected override Color Haze => Color.Rgb(0x7C6452);
    protected override string Keeper => "skorrKrawlik";
    protected override int TrackCount => Beach.GetConfig().tracks.Count;
    protected override int LastSelectedTrack { get => Beach.GetLastSelectedTrackIndex(); set => Beach.SetLastSelectedTrack(value); }
    protected override IAbstractStaminaProgression Tokens => Beach.GetBattleTokenProgression();
    protected override ATokenWidgetVisuals CreateTokenVisuals() => new TreasureBeachTokenWidgetVisuals();
    protected override string GetGrandAllianceId(int track) => Beach.GetGrandAllianceId(track);
    /// <summary>
    /// Completed battles are left out because a chest brings its rewards once; the waves page
    /// instead looks at which rewards are collected and which are regular.
    /// </summary>
    protected override string? FeaturedHeroId => Beach.GetFeaturedHeroId() is var hero && Enumerable.Range(0, TrackCount).Any(track => Beach.GetTiers(track).Exists(tier => tier.Battles.Exists(
        battle => battle.Status != TreasureBeachStatus.Completed && Beach.GetChestRewards(track, tier.Index, battle.Index).Exists(it => IsShardOf(it, hero))))) ? hero : null;
    protected override string? TutorialId => Beach.GetMetaTutorialId();
    /// <summary>
    /// Here the track alone decides who may fight, so unlike on the waves page no open tier is
    /// looked up.
    /// </summary>
    protected override int CountHeroes(int track) => Beach.GetUnitIdsOfHeroesAllowedToPlayTier(track).Count;
    protected override int LeastHeroes => Beach.GetRequiredUnitAmountToPlay();
    protected override void SetWhereToFindSourceForNextBattle(WhereToFindSource source) => Beach.SetWhereToFindSourceForNextBattle(source);
    protected override void HandleOnHeroRestrictionTapped(SceneObject anchor) =>
        TooltipManager.ShowCharacterRestrictionTreasureBeach(anchor, Player.UnitProgression, Beach, Track, ArrowPosition.Up);

    public override void Show()
    {
        // Marked as seen only once the mode is unlocked, so an earlier look at the page does not
        // use up the mark.
        if (Player.FeatureUnlocker.HasUnlockedTreasureBeach()) Player.FeatureUnlocker.TryMark(Seen.TreasureBeachScreen);
        base.Show();
    }

    /// <summary>
    /// The amount is the number of battles in both texts, whether the tier is cleared or not.
    /// Health and damage are passed on, since damage stays between battles. Rewards have no wave
    /// index because the chest belongs to the whole battle. The callbacks read Track at the tap,
    /// not the track given here, so the entries must belong to the selected track.
    /// </summary>
    protected override List<TrackTier> GetTiers(int track) => Beach.GetTiers(track).ConvertAll(tier => new TrackTier(
        KalnLocalization.TreasureBeach.TierTitleTerm(tier.Index), (tier.Status == TreasureBeachStatus.Completed ? "UI/Tracks_Cleared" : "UI/Tracks_Chests", [("AMOUNT", tier.Battles.Count)]), StateOf(tier.Status),
        tier.UnlockTeaserHeroId,
        tier.Battles.ConvertAll(battle => new TrackBattle(
            battle.Index + 1, ("TreasureBeach/Battle_Title", [("INDEX", battle.Index + 1)]), ("UI/Treasurebeach_BattleContainer_EncounterWaves", [("TURNS", battle.Turns)]),
            StateOf(battle.Status), battle.Health, battle.DamageDealt,
            [.. Beach.GetChestRewards(track, tier.Index, battle.Index).Select(reward => ((int?)null, new OneTimeReward(reward with { Source = LootSource.Chest }, false)))], () => ViewCommandExecutor.ShowTreasureBeachBattlePreviewPopup(Track, tier.Index, battle.Index),
            OnCheatToBattle(tier.Index, battle.Index)))) { OnCheatToBattle = OnCheatToBattle(tier.Index) });

    protected override void CheatToBattle(int tier, int battle) => ViewCommandExecutor.CheatTreasureBeachState(Track, tier, battle);

    /// <summary>
    /// Anything but Completed and Open counts as locked, the opposite default to the one on the
    /// waves page.
    /// </summary>
    private static RoadState StateOf(TreasureBeachStatus status) =>
        status switch { TreasureBeachStatus.Completed => RoadState.Done, TreasureBeachStatus.Open => RoadState.Ready, _ => RoadState.Locked };
}

/// <summary>For developers: the pages of the waves and of the treasure beach.</summary>
public sealed class TracksPage : MenuPage
{
    /// <summary>
    /// These name four of the entries in States, so a changed text renames the state.
    /// </summary>
    public const string Waves = "Waves", Wave = "Before the waves", Beach = "Beach", Chest = "Before a chest";

    private int _brought = 5;

    public override string Name => "tracks";

    /// <summary>
    /// Changing the number only stores it; the bag is shown again by the button.
    /// </summary>
    protected override DebugElement[] Controls =>
    [
        new DebugNumber("Things from the beach", 0, 40, () => _brought, to => _brought = to), new DebugButton("Show them", () => ShowBag(MadeUp.Menus, _brought)),
    ];

    protected override (string, Action<MenuSystems>)[] States =>
    [
        (Waves, menus => Open(() => menus.viewCommandExecutor.ToWaves(true))),
        (Wave, menus => Open(() =>
        {
            // The page has to come first, so that the preview opens over it.
            menus.viewCommandExecutor.ToWaves(true);
            menus.viewCommandExecutor.ShowWavesBattlePreviewPopup(0, 0, 0);
        })),
        ("The waves' chest is full", menus => Open(() =>
        {
            // Adds as much as a level-up needs, or 0 at the highest level, before the page opens
            // and reads it.
            Player.Data.waves.LevelData.AddXp(menus.Player.WavesProgression.GetXpNeededForLevelUp() ?? 0);
            menus.viewCommandExecutor.ToWaves(true);
        })),
        ("Waves, further on", menus => Open(() => ShowWavesLater(menus))),
        ("Before later waves", menus => Open(() =>
        {
            ShowWavesLater(menus);
            // Asks for the same tier and battle that ShowWavesLater has just moved to.
            menus.viewCommandExecutor.ShowWavesBattlePreviewPopup(0, 1, 1);
        })),
        (Beach, menus => Open(() => menus.viewCommandExecutor.ToTreasureBeach(true))),
        (Chest, menus => Open(() =>
        {
            menus.viewCommandExecutor.ToTreasureBeach(true);
            menus.viewCommandExecutor.ShowTreasureBeachBattlePreviewPopup(0, 0, 0);
        })),
        ("Beach, further on", menus => Open(() => ShowBeachLater(menus))),
        ("Before a chest that has been fought for", menus => Open(() =>
        {
            ShowBeachLater(menus);
            menus.viewCommandExecutor.ShowTreasureBeachBattlePreviewPopup(0, 1, 1);
        })),
        ("What the beach has brought", menus => Open(() => ShowBag(menus, 5))),
        ("Nothing yet", menus => Open(() => ShowBag(menus, 0))),
    ];

    private static void ShowWavesLater(MenuSystems menus)
    {
        // The progression is changed first, so that the page is filled from the later state when
        // it opens.
        menus.Player.WavesProgression.CheatToState(0, 1, 1);
        menus.viewCommandExecutor.ToWaves(true);
    }

    private static void ShowBeachLater(MenuSystems menus)
    {
        var beach = menus.Player.TreasureBeachProgression;
        // Uses a third of the health of the very battle it moves to, such as 300 for 900, so the
        // figure fits whatever the configuration says. Track 0 needs a second tier with a second
        // battle, or the indexing throws.
        beach.CheatToState(0, 1, 1, beach.GetTiers(0)[1].Battles[1].Health / 3);
        menus.viewCommandExecutor.ToTreasureBeach(true);
    }

    private static void ShowBag(MenuSystems menus, int things)
    {
        Reward[] first =
        [
            Reward.ForResource(ResourceType.gold, 1250), Reward.ForResource(ResourceType.gems, 5), Reward.ForUpgrade("upgHpR009", 1), Reward.ForUpgrade("upgDmgC003", 2), Reward.ForXpBook("xpBookUncommon", 3),
        ];
        // The five mixed rewards come first, then one of each other upgrade in the configuration.
        // Except leaves out the upgrades already among the five. So 5 gives just the mixed ones, 7
        // adds two upgrades, 0 gives an empty bag, and a number beyond the supply gives all there
        // is.
        menus.viewCommandExecutor.ShowTreasureBeachLootBagPopup([.. first.Concat(Content.Config.upgrades.Keys.Except(first.Select(it => it.Id)).Select(id => Reward.ForUpgrade(id, 1))).Take(things)]);
    }

    /// <summary>
    /// Each entry in States goes through here, so that Grow has run before anything is shown.
    /// </summary>
    private void Open(Action show)
    {
        Grow();
        show();
    }
}
