/*
 * Defines the cards for the permanent game modes: PvP, waves, treasure beach, guild boss, live
 * matches and the campaigns. Each class answers questions from its base class, such as title, line
 * below, tokens, progress and lock. The answers are computed from the player's progress on each
 * read, so the cards keep no copy of it. What they do keep is the widgets created in BuildMore;
 * ShowMore then updates these, so BuildMore has to run first. A tap ends in
 * HandleOnClickedInternal, which hands over to ViewCommandExecutor.
 */
using Engine;
using Engine.Views;
using KalnBattle;
using KalnCore;
using KalnMeta;
using static KalnClient.KalnGameModes;
using static KalnClient.Parts;
using static KalnClient.Pieces;

namespace KalnClient;

// The cards of modes that are always there. Cards of temporary modes are defined with their events.

public sealed class GameModePvpSection : APowerLevelGameModeButton
{
    /// <summary>
    /// Used twice: as the side length of the emblem and as the indent of the text beside it, so
    /// that the two can't drift apart.
    /// </summary>
    private const float EmblemSize = 42;
    /// <summary>
    /// Set in BuildMore. ShowMore uses it without a null check.
    /// </summary>
    private Image _league = null!;

    private IPvpProgression Arena => Player.pvpProgression;

    protected override GameModeGuiElementId GuiElementId => GameModeGuiElementId.Pvp;
    protected internal override int Order => 10;
    protected override string Title => "UI/GameMode_Screen_Pvp_Title";
    /// <summary>
    /// Some arms return a finished text, others only a term such as UI/GameModes_Pvp, so whoever
    /// shows the line has to cope with both. The arms with a clock need time left and must stand
    /// before the plain arm of the same step: once the clock has run out but the step has not
    /// changed yet, the plain arm shows the league or the ending without a time.
    /// </summary>
    protected override string Below => !Arena.HasLeagueData() || Arena.GetCurrentSeason() is not { } season ? WithoutSeason() : Arena.GetSeasonCycleStep() switch
    {
        PvpSeasonCycleStep.Running when season.GetSeasonEndOn() - Player.TimeSource.GetServerTimeUtcAsDateTime() is var left && left > TimeSpan.Zero =>
            $"{KalnLocalization.PvP.GetLeagueName(season.GetLeagueVisualId())}, {HudTexts.Get(KalnLocalization.HomeScreenEvents.Timer, TimeStringUtil.GetPrimaryTimeLeft(left))}",
        PvpSeasonCycleStep.Running => $"PvP/Title_{season.GetLeagueVisualId()}",
        PvpSeasonCycleStep.DidEnd or PvpSeasonCycleStep.PendingSeasonEndReward => $"{HudTexts.Get("UI/GameMode_Screen_Pvp_SeasonEnded")}. {HudTexts.Get("UI/GameMode_Screen_Pvp_Claim")}",
        PvpSeasonCycleStep.Ending when season.GetNextSeasonStartOn() - Player.TimeSource.GetServerTimeUtcAsDateTime() is var left && left > TimeSpan.Zero =>
            $"{Ending(season)}. {HudTexts.Get(text => KalnLocalization.Ui.Pvp_GameMode_SeasonEndingClock(text, TimeStringUtil.GetPrimaryTimeLeft(left), null))}",
        PvpSeasonCycleStep.Ending => Ending(season),
        _ => "UI/GameModes_Pvp",
    };

    /// <summary>
    /// Two arms of Below count down, so the line changes while the card is open. This is the same
    /// condition under which Below goes to its season arms; it also holds for the arms without a
    /// clock.
    /// </summary>
    protected override bool IsBelowInMotion => Arena.HasLeagueData() && Arena.GetCurrentSeason() != null;

    private static string Ending(ISeason season) => HudTexts.Get("UI/GameMode_Screen_Pvp_SeasonEnding", ("SEASON_NUMBER", Numbers.Write(season.GetSeasonNumber())));

    /// <summary>
    /// Reached when league data is missing as well as when there is no current season. The result
    /// is a term, not a finished text.
    /// </summary>
    private string WithoutSeason()
    {
        // Before the first fetch of the session a missing season is normal. Returning here keeps
        // that case out of the error log.
        if (!Arena.DidFetchPvpDataInThisSession()) return "UI/PvP_Screen_Loading";
        KalnViewLogger.Log("GameModePvpSection.UpdatePvpProgress(): currentSeason == null", LogTopic.PvP, LogLevel.Error);
        return "UI/GameModes_Pvp";
    }

    protected override void BuildMore()
    {
        // The lambda reads the field and the season only when the tooltip opens. By then _league
        // has been assigned, and the number belongs to the season of that moment, or is null when
        // there is none.
        _league = Picture(null, this, Align.LowerLeft, 14, 10, EmblemSize, EmblemSize).TellAtRest(() =>
            TooltipManager?.ShowDescription(_league.SceneObject, ArrowPosition.Down, text => text.Show("UI/PVP_Screen_SeasonInfo", ("SEASON_NUMBER", Arena.GetCurrentSeason()?.GetSeasonNumber()))));
        // The emblem has to receive the pointer itself, or resting on it would not open the
        // tooltip.
        _league.RaycastTarget = true;
    }

    protected override void ShowMore()
    {
        // One value decides everything below: season is set only if the mode is unlocked, league
        // data is there and the season is running. In all other cases the card has no emblem and
        // no indent.
        var season = GameModeIsUnlocked() && Arena.HasLeagueData() && Arena.GetSeasonCycleStep() == PvpSeasonCycleStep.Running ? Arena.GetCurrentSeason() : null;
        _league.SceneObject.SetActive(season != null);
        // The 0 matters too: it takes back the indent when the card is shown again after the
        // season has stopped running.
        IndentBelow(season != null ? EmblemSize : 0);
        if (season != null) _league.Sprite = LeagueLook.EmblemOf(season.GetLeagueVisualId());
    }

    /// <summary>Between two seasons there are no battles, so that no tokens are shown.</summary>
    protected override IAbstractStaminaProgression? Tokens => Arena.HasLeagueData() && Arena.GetSeasonCycleStep() == PvpSeasonCycleStep.Running ? Arena.GetBattleTokenProgression() : null;
    protected override ATokenWidgetVisuals TokenVisuals => new PvpTokenWidgetVisuals();
    protected override GameMode? Mode => GameMode.PvP;
    protected override string Unit => "hrossThessaly";
    protected override string Rarity => "legendary";
    protected override Level PowerLevel => FeatureUnlocker.PowerLevelNeededToUnlockPvp;
    /// <summary>
    /// The default value means that this card reports no improvements, unlike the waves card, which
    /// asks ImprovementCalculator.
    /// </summary>
    protected override ImprovementState OnUpdateGreenDot() => default;
    protected override void HandleOnClickedInternal() => ViewCommandExecutor.ToPvp(true);
    protected internal override bool GameModeIsUnlocked() => FeatureUnlocker.HasUnlockedPvp();
}

public sealed class GameModeWavesSection : APowerLevelGameModeButton
{
    private IWavesProgression Waves => Player.WavesProgression;
    /// <summary>
    /// The first tier of the last selected track that is open or can be repeated. It is null when
    /// no tier has either status; Below and Unit then fall back to a general text and a fixed hero.
    /// </summary>
    private IWavesTierModel? Tier => Waves.GetTiers(Waves.GetLastSelectedTrackIndex()).Find(tier => tier.Status is WaveStatus.Open or WaveStatus.Repeatable);

    protected override GameModeGuiElementId GuiElementId => GameModeGuiElementId.Waves;
    protected internal override int Order => 20;
    protected override string Title => "UI/GameMode_Screen_Waves_Title";
    /// <summary>
    /// Tier and alliance are both taken from the last selected track, so the line changes when the
    /// player selects another one.
    /// </summary>
    protected override string Below => Tier is { } tier
        ? $"{HudTexts.Get(KalnLocalization.Waves.TierTitleTerm(tier.Index))}, {KalnLocalization.Units.GrandAllianceName(Waves.GetGrandAllianceIdOfLastSelectedTrack())}" : "UI/GameModes_Waves";
    /// <summary>
    /// Waves have no seasons here, so the tokens depend on no state, unlike those of PvP and the
    /// guild boss.
    /// </summary>
    protected override IAbstractStaminaProgression Tokens => Waves.GetBattleTokenProgression();
    protected override ATokenWidgetVisuals TokenVisuals => new WavesTokenWidgetVisuals();
    protected override GameMode? Mode => GameMode.Waves;

    /// <summary>The hero whose shards the open tier can still bring, on the track that was selected last; a fixed hero when there is none.</summary>
    protected override string Unit => Tier?.UnlockTeaserHeroId is { Length: > 0 } hero ? hero : "vethruSkelmoth";
    protected override string Rarity => "uncommon";
    protected override Level PowerLevel => FeatureUnlocker.PowerLevelNeededToUnlockWaves;
    protected override ImprovementState OnUpdateGreenDot() => ImprovementCalculator.GetForWavesGameModeButton();
    protected override void HandleOnClickedInternal() => ViewCommandExecutor.ToWaves(true);
    protected internal override bool GameModeIsUnlocked() => FeatureUnlocker.HasUnlockedWaves();
}

public sealed class GameModeTreasureBeachSection : APowerLevelGameModeButton
{
    private ITreasureBeachProgression Beach => Player.TreasureBeachProgression;

    private int Track => Beach.GetLastSelectedTrackIndex();
    /// <summary>
    /// Unlike the tier of the waves card this one is not nullable: a beach without content is a
    /// tier with the status NotConfigured. Tokens and Unit rely on that and read the tier without a
    /// null check.
    /// </summary>
    private ITreasureBeachTierModel Tier => Beach.GetCurrentTier(Track);

    protected override GameModeGuiElementId GuiElementId => GameModeGuiElementId.TreasureBeach;
    protected internal override int Order => 30;
    protected override string Title => "UI/GameMode_Screen_TreasureBeach_Title";
    /// <summary>
    /// The battle's index counts from 0 and is shown from 1, so index 0 reads as battle 1. An open
    /// tier without a current battle doesn't match the first arm and ends at the general text, just
    /// like the other statuses.
    /// </summary>
    protected override string Below => Tier switch
    {
        { Status: TreasureBeachStatus.Open, Index: var index } when Beach.GetCurrentBattle(Track) is { } battle => HudTexts.Get(
            "TreasureBeach/Battle_Title_Long", ("TIER_TITLE", HudTexts.Get(KalnLocalization.TreasureBeach.TierTitleTerm(index))), ("INDEX", $"{battle.Index + 1}")),
        { Status: TreasureBeachStatus.NotConfigured } => TermOf(KalnLocalization.Ui.GameMode_Screen_TreasureBeach_NotConfigured),
        _ => "UI/GameModes_TreasureBeach",
    };

    /// <summary>Tokens are only shown while there is a closed chest to fight for.</summary>
    protected override IAbstractStaminaProgression? Tokens => Tier.Status == TreasureBeachStatus.NotConfigured ? null : Beach.GetBattleTokenProgression();
    protected override ATokenWidgetVisuals TokenVisuals => new TreasureBeachTokenWidgetVisuals();

    /// <summary>The health that the chest's guard has left.</summary>
    protected internal override Road? Progress => Tier is { Status: TreasureBeachStatus.Open } && Beach.GetCurrentBattle(Track) is { } battle
        ? new(battle.Health - battle.DamageDealt, 0, battle.Health) : null;
    /// <summary>
    /// The bar shows what the enemy has left, not what the player has achieved, so it starts full
    /// and shrinks. With 500 health and 200 damage dealt it stands at 300 on a scale from 0 to 500.
    /// </summary>
    protected override string ProgressStyle => "bar.fill.enemy";
    protected override string ProgressName => TermOf(KalnLocalization.Tooltips.UnitInfoHUD_HealthTitle);
    protected override GameMode? Mode => GameMode.TreasureBeach;

    /// <summary>The hero whose shards the present tier can still bring; a fixed hero when there is none.</summary>
    protected override string Unit => Tier.UnlockTeaserHeroId is { Length: > 0 } hero ? hero : "skorrKrawlik";
    protected override string Rarity => "rare";
    protected override Level PowerLevel => FeatureUnlocker.PowerLevelNeededToUnlockTreasureBeach;
    protected override ImprovementState OnUpdateGreenDot() => ImprovementCalculator.GetForTreasureBeachGameModeButton();
    protected override void HandleOnClickedInternal() => ViewCommandExecutor.ToTreasureBeach(true);
    protected internal override bool GameModeIsUnlocked() => FeatureUnlocker.HasUnlockedTreasureBeach();
}

/// <summary>
/// Nearly everything on this card depends on Boss.GetCurrentState(): text, portrait tooltip, chest,
/// tokens, time and health bar each pick their own states. Whoever adds or changes a state has to
/// go through all of these members, since a state they don't list falls to their default.
/// </summary>
public sealed class GuildBossGameModeSection : APowerLevelGameModeButton
{
    /// <summary>
    /// Both the size of the warning sign and the indent that makes room for it beside the text.
    /// </summary>
    private const float NeedsHelpSize = 36;
    private Image _needsHelp = null!;

    private IGuildBossProgression Boss => Player.guildBossProgression;

    protected override GameModeGuiElementId GuiElementId => GameModeGuiElementId.GuildBoss;
    protected internal override int Order => 40;
    protected override string Title => "UI/GameMode_Screen_GuildBoss_Title";
    /// <summary>
    /// Arms with a condition stand before the general arm of the same state.
    /// NextSeasonDidNotStartYet, for example, is tried three times: with the time until the next
    /// season, then with the number of the last one, then with a text that needs neither. A running
    /// season without a current encounter matches no arm and gets the general text.
    /// </summary>
    protected override string Below => Boss.GetCurrentState() switch
    {
        GuildBossLogicState.SeasonRunning when Boss.GetCurrentBossEncounter() is { Parent: { Parent: var tier } set } boss => Describe(boss.BossUnitId, tier.GetRarity(), set.Index, tier.Sets.Count),
        GuildBossLogicState.NoGuild => "UI/GuildBoss_FindGuild",
        // After a victory the text names the defeated boss; the chest beside it shows that there is a reward.
        GuildBossLogicState.BossRewardPending when IsRunning && Boss.GetPendingBossReward() is { unitBossId: { } fallen } reward =>
            Describe(UnitNamingConventions.GetUnitIdWithoutLevel(fallen), (Rarity)reward.tierIndex.GetIntValue(), reward.setIndex, reward.setCount),
        GuildBossLogicState.BossRewardPending => WithReward(KalnLocalization.GuildBoss.GuildBossGameModeSeasonEnding, Boss.IsAfterSeasonEnd() ? Boss.GetSeasonId() : null),
        GuildBossLogicState.SeasonRewardPending => WithReward(KalnLocalization.GuildBoss.GuildBossGameModeSeasonEnded, Boss.GetSeasonEndReward()?.season),
        GuildBossLogicState.NextSeasonDidNotStartYet when NextSeason(Player) is { } next => next,
        GuildBossLogicState.SeasonEnding when Boss.GetSeasonId() is { } season => HudTexts.Get(KalnLocalization.GuildBoss.GuildBossGameModeSeasonEnding, season),
        GuildBossLogicState.NextSeasonDidNotStartYet when Boss.GetSeasonId() is { } over => HudTexts.Get(KalnLocalization.GuildBoss.GuildBossGameModeSeasonEnded, over),
        GuildBossLogicState.SeasonEnding or GuildBossLogicState.NextSeasonDidNotStartYet => TermOf(KalnLocalization.GuildBoss.GuildBossButton_SeasonEnded),
        _ => "UI/GameModes_GuildBoss",
    };

    /// <summary>Warns players who have not fought for long: without taking part they get no chest.</summary>
    protected override void BuildMore()
    {
        // The threshold is read when the tooltip opens, not when the card is built, so it is the
        // one valid at that moment.
        _needsHelp = Sign("warning", "enemy+35", this, Align.LowerLeft, 14, 12, NeedsHelpSize).TellAtRest(() => TooltipManager?.ShowTitleDescription(
            _needsHelp.SceneObject, ArrowPosition.Down, (title, text) => KalnLocalization.Ui.Guild_Eligibility_Banner_Tooltip(title, text, Boss.GetContributionThreshold())));
        // Without this the sign would not notice the pointer and its tooltip would stay closed.
        _needsHelp.RaycastTarget = true;
        // The line on the card has no room for the boss's title.
        Face.TellAtRest(() =>
        {
            // ShownBoss is asked again at the moment of resting, because the boss may have changed
            // since the card was built. With no boss nothing opens.
            if (ShownBoss is { } boss) TooltipManager?.ShowTitleDescription(Face.SceneObject, ArrowPosition.Down, (title, text) => { KalnLocalization.Units.UnitShortName(title, boss); KalnLocalization.Units.UnitTitle(text, boss); });
        });
    }

    /// <summary>The boss whose portrait the card shows; null while there is none.</summary>
    private string? ShownBoss => !GameModeIsUnlocked() ? null : Boss.GetCurrentState() switch
    {
        GuildBossLogicState.SeasonRunning or GuildBossLogicState.SeasonEnding => Boss.GetCurrentBossEncounter()?.BossUnitId,
        GuildBossLogicState.BossRewardPending when IsRunning && Boss.GetPendingBossReward() is { unitBossId: { } fallen } => UnitNamingConventions.GetUnitIdWithoutLevel(fallen),
        _ => null,
    };

    protected override void ShowMore()
    {
        // The warning makes sense only while battles can still be fought, so it needs a running
        // season in addition to an inactive player. A locked card never shows it.
        var needsHelp = GameModeIsUnlocked() && Boss.GetCurrentState() == GuildBossLogicState.SeasonRunning && !Boss.IsActivePlayer();
        _needsHelp.SceneObject.SetActive(needsHelp);
        // The portrait takes the pointer only while ShownBoss has a name to tell, which is the
        // same condition that the tooltip checks.
        Face.RaycastTarget = ShownBoss != null;
        // Set on each call, also to 0, so that the text moves back once the player has become
        // active.
        IndentBelow(needsHelp ? NeedsHelpSize : 0);
    }

    /// <summary>The boss, its rarity and how many sets the guild has completed.</summary>
    private static string Describe(string boss, Rarity rarity, SetIndex set, int sets) => $"{LiveEventFace.NameOf(boss)}, " + HudTexts.Get(
        "UI/GuildBossGameModeButton_Rarity", ("RARITY", HudTexts.Get(KalnLocalization.Ui.ColouredRarityNameTerm(rarity))), ("CURRENT_SET", Numbers.Write(set.GetIntValue() + 1)), ("SET_COUNT", Numbers.Write(sets)));

    /// <param name="season">The season's number; null when it is not known.</param>
    private static string WithReward(Action<Localize, int> say, int? season) =>
        season is { } number ? $"{HudTexts.Get(say, number)}. {HudTexts.Get("UI/GuildWars_GameModeButton_Reward")}" : "UI/GuildWars_GameModeButton_Reward";

    /// <summary>When the next season begins; null while one is running or when the time is not known.</summary>
    public static string? NextSeason(UserProgression player) => player.guildBossProgression.GetCurrentState() == GuildBossLogicState.NextSeasonDidNotStartYet
        && player.guildBossProgression.GetTimestampOfNextSeasonStart() is { } next
        && next.TotalMilliseconds().ToDateTimeUtcFromUnixMs() - player.TimeSource.GetServerTimeUtcAsDateTime() is var left && left > TimeSpan.Zero
            ? HudTexts.Get(KalnLocalization.GuildBoss.GuildBossGameModeNextSeasonStartingSoon, TimeStringUtil.GetPrimaryTimeLeft(left)) : null;

    /// <summary>
    /// NextSeason is the one source of a countdown in Below, and it answers only in this state. The
    /// other texts contain at most a season number or the progress through the sets.
    /// </summary>
    protected override bool IsBelowInMotion => Boss.GetCurrentState() == GuildBossLogicState.NextSeasonDidNotStartYet;

    /// <summary>The chest of a defeated boss or of a finished season.</summary>
    protected override ChestId? WaitingChest => Boss.GetCurrentState() switch
    {
        GuildBossLogicState.BossRewardPending => Boss.GetPendingBossReward()?.guildBossRewardId ?? Boss.GetLatestBossReward(), GuildBossLogicState.SeasonRewardPending => Boss.GetSeasonEndReward()?.guildBossRewardId, _ => null,
    };

    /// <summary>
    /// The pattern "A or B" binds more tightly than &amp;&amp;, so the season has to be running in
    /// both states. The second question is needed because a boss reward can be pending during a
    /// season as well as after it.
    /// </summary>
    private bool IsRunning => Boss.GetCurrentState() is GuildBossLogicState.SeasonRunning or GuildBossLogicState.BossRewardPending && Boss.IsCurrentSeasonRunning();

    /// <summary>The time until the season ends, and after that until all guilds are ranked.</summary>
    protected internal override TimeSpan? TimeLeft => GameModeIsUnlocked() && Boss.GetCurrentState() is GuildBossLogicState.SeasonRunning or GuildBossLogicState.SeasonEnding or GuildBossLogicState.BossRewardPending
        ? Until(Boss.GetSeasonEndTimestamp()) ?? Until(Boss.GetSeasonToggleTimestamp()) : null;

    /// <summary>
    /// Gives null both for an unknown time and for one that has passed, which lets TimeLeft go on
    /// with ?? to the next time. If the season ended two hours ago and the toggle comes in three,
    /// the first call gives null and the second three hours. Exactly zero still counts as time
    /// left.
    /// </summary>
    private TimeSpan? Until(Timestamp<Milliseconds, Server>? time) =>
        time?.TotalMilliseconds().ToDateTimeUtcFromUnixMs() - Player.TimeSource.GetServerTimeUtcAsDateTime() is { } left && left >= TimeSpan.Zero ? left : null;

    /// <summary>
    /// Tokens stay visible while the reward of a defeated boss waits, as long as the season goes
    /// on.
    /// </summary>
    protected override IAbstractStaminaProgression? Tokens => IsRunning ? Boss.BattleTokens : null;
    protected override ATokenWidgetVisuals TokenVisuals => new GuildBossTokenWidgetVisuals();

    /// <summary>The health that the boss has left. A boss that has just been defeated has no bar, only its chest.</summary>
    protected internal override Road? Progress => Boss.GetCurrentState() == GuildBossLogicState.SeasonRunning && Boss.GetCurrentBossEncounter() is { } boss ? new(boss.RemainingHP, 0, boss.MaxHP) : null;

    /// <summary>The chest for defeating the boss.</summary>
    protected override IPossibleChestOrDroptableReward? NextReward =>
        Boss.GetLatestBossReward() is { } chest ? new PossibleChestReward { ChestId = chest, ChestType = Player.productsProgression.GetChestType(chest) } : null;
    protected override string ProgressStyle => "bar.fill.enemy";
    protected override string ProgressWords => "UI/ProgressBarProgress";
    protected override bool HasLongProgress => true;
    protected override string ProgressName => TermOf(KalnLocalization.Tooltips.UnitInfoHUD_HealthTitle);
    protected override GameMode? Mode => GameMode.GuildBoss;
    /// <summary>
    /// Takes no account of the season's state or the lock, so that the card has a portrait in every
    /// case: the current boss if there is an encounter, otherwise a fixed one.
    /// </summary>
    protected override string Unit => Boss.GetCurrentBossEncounter()?.BossUnitId ?? "vethruCorruskar";
    protected override string Rarity => "epic";
    protected override Level PowerLevel => FeatureUnlocker.PowerLevelNeededToUnlockGuilds;
    protected override ImprovementState OnUpdateGreenDot() => ImprovementCalculator.GetForGuildBossGameModeButton();
    protected override void HandleOnClickedInternal() => ViewCommandExecutor.ToGuildBoss(true);
    protected internal override bool GameModeIsUnlocked() => FeatureUnlocker.HasUnlockedGuildBoss();
}

/// <summary>Live matches outside any event, for accounts to which the server allows them.</summary>
public sealed class GameModeSyncPvpSection : APowerLevelGameModeButton
{
    protected override GameModeGuiElementId GuiElementId => GameModeGuiElementId.SyncPvp;
    protected internal override int Order => 60;
    /// <summary>
    /// Either the build setting or the server is enough to bring up the card, but downloadable
    /// content is required in both cases. The brackets are needed, because &amp;&amp; binds more
    /// tightly than || and the build setting would otherwise skip that check.
    /// </summary>
    protected internal override bool IsThere => (BuildSettings.Current.showSandboxGamemodeButton || Player.SyncPvpProgression.IsSandboxActive()) && FeatureUnlocker.CanDownloadDLC();
    protected override string Title => "UI/SyncPvp_GameModeButton_Title";
    protected override string Below => "UI/GameModes_LiveMatches";
    protected override string Unit => "ferrantDrevanus";
    protected override string Rarity => "epic";
    protected override Level PowerLevel => FeatureUnlocker.PowerLevelNeededToUnlockSyncPvp;
    protected override ImprovementState OnUpdateGreenDot() => default;
    protected override void HandleOnClickedInternal() => ViewCommandExecutor.ToSyncPvpSandbox(true);
    protected internal override bool GameModeIsUnlocked() => FeatureUnlocker.HasUnlockedSyncPvp();
}

/// <summary>A campaign together with its elite campaign. While one of them is locked, the card shows who unlocks it.</summary>
public class GameModeCampaignSection : AGameModeButton
{
    /// <summary>
    /// The height of the top row and also the side length of the hero portraits that ShowMore puts
    /// into it.
    /// </summary>
    private const float PillHeight = 56;

    /// <summary>
    /// _elite is the pill for the elite campaign and lies inside _top, which also holds the
    /// campaign's own mark and the portraits of heroes needed for unlocking.
    /// </summary>
    private HorizontalLayout _elite = null!, _top = null!;
    private Image _lock = null!, _done = null!, _eliteDone = null!;
    private TextLabel _stars = null!;
    /// <summary>
    /// Null until SetupGreenDot has filled it through the ref parameter in BuildMore.
    /// </summary>
    private ImprovementWidget? _eliteImprovements;

    /// <summary>The campaign of the card; it has to be set before the card is shown.</summary>
    internal (CampaignType Type, string Id) Shown { get; set; }
    /// <summary>
    /// Looked up on each read, so a new value of Shown takes effect at once. Shown has to name an
    /// existing campaign, since the members below use the result without a null check.
    /// </summary>
    private ICampaignProgression Campaign => Player.campaignProgressions.GetCampaign(Shown.Type, Shown.Id)!;
    /// <summary>
    /// Null when no campaign is linked. The card then hides the pill, and taps on it lead nowhere.
    /// </summary>
    private ICampaignProgression? Elite => Player.campaignProgressions.GetLinkedCampaign(Campaign.CampaignType, Campaign.CampaignId);

    protected override GameModeGuiElementId GuiElementId => GameModeGuiElementId.Campaign;
    protected override string Title => Campaign.IsLocked() ? KalnLocalization.Ui.LockedCampaignTitleTerm(Campaign.CampaignId, Campaign.CampaignType)
        : KalnLocalization.Ui.CampaignTitleTerm(Campaign.CampaignId, Campaign.CampaignType);
    /// <summary>
    /// A locked campaign tells why it is locked instead of counting stars. The stars won in
    /// tutorial levels are left out of the count.
    /// </summary>
    protected override string Below => Campaign.IsLocked() ? LockedChapterWidget.GetReason(Campaign) : HudTexts.Get(KalnLocalization.Ui.CampaignStarAmount, Campaign.GetTotalAmountOfStarsClaimedExcludingTutorialLevels(), Campaign.GetMaxAmountOfStars());
    protected override Sprite? OwnFace => KalnVisuals.CampaignSprite(Shown.Id, Shown.Type);
    /// <summary>
    /// Picks the first that exists: the hero still needed for unlocking, the campaign's teller,
    /// then the boss of the part that the player has reached. Math.Min keeps the index within the
    /// parts: with 5 parts, a reached index of 5 becomes 4, the last one.
    /// </summary>
    protected override string? Unit => Opener ?? Campaign.GetTeller(Player.campaignProgressions) ?? Campaign.GetBossId(Math.Min(Campaign.GetReachedPartIndex(), Campaign.Parts - 1));
    /// <summary>The first hero that the player still lacks to unlock the campaign. The text beside the portrait speaks of this hero.</summary>
    private string? Opener => Campaign.IsLocked() ? Campaign.UnlockConditionsConfig?.requiredUnits?.unlockedUnitIds?.Find(id => !Player.UnitProgression.HasUnitUnlocked(id)) : null;
    /// <summary>
    /// Only UnlockedCompleted earns the legendary look. A campaign that is merely UnlockedFinished
    /// keeps its usual rarity.
    /// </summary>
    protected override string Rarity => Campaign.GetCampaignLockedState() == CampaignLockedState.UnlockedCompleted ? "legendary" : UsualRarity;
    protected virtual string UsualRarity => "rare";
    protected override GameMode? Mode => Campaign.GameMode;
    /// <summary>
    /// Asks about the card's own campaign. News of the elite campaign goes to the badge on the
    /// pill, through GetEliteNews.
    /// </summary>
    protected override ImprovementState OnUpdateGreenDot() => ImprovementCalculator.GetForCampaignGameModeButton(Campaign.CampaignType, Campaign.CampaignId);
    protected override void HandleOnClickedInternal() => Open(Campaign);

    // Once other campaigns can be played, a locked one counts as open too: its map tells what unlocks it.
    protected internal override bool GameModeIsUnlocked() => FeatureUnlocker.CanDownloadDLC() || !Campaign.IsLocked();
    /// <summary>
    /// NAME is the title of the nearest campaign before this one: among the indices 0, 1, 2 and 3,
    /// the campaign with index 2 names the one with index 1. Without a predecessor NAME is empty.
    /// </summary>
    protected override (string, string, (string, object?)[]) GetLockedFlyoutLoca() => (
        "UI/GameModes_AfterCampaign", "UI/GameMode_Screen_Campaign_Unlock_Requirements",
        [("NAME", PreviousCampaign is { } before ? KalnLocalization.Ui.CampaignTitleTerm(before.CampaignId, before.CampaignType) : "")]);

    /// <summary>Null for the first campaign.</summary>
    protected ICampaignProgression? PreviousCampaign => Player.campaignProgressions.GetCampaigns(Shown.Type)?.Values.Where(it => it.CampaignIndex < Campaign.CampaignIndex).MaxBy(it => it.CampaignIndex);

    protected override void BuildMore()
    {
        _top = At(Row(this, 10), Align.UpperLeft, 12, -10, 0, PillHeight);
        // The row is created with a width of 0 and grows with its content, because the number of
        // marks and portraits differs between campaigns.
        _top.SceneObject.Add<FitContent>().Width = true;
        _done = Sign("check", "gold", _top, 48);
        _elite = Row(_top, 8, "pill");
        // The 16 is the value that GetEliteNews sets again when there is no news; the two should
        // be changed together.
        _elite.Padding = new(12, 16, 4, 4);
        Sign("devil", "enemy+30", _elite, 38);
        _lock = Sign("lock", "muted+20", _elite, 34);
        _stars = Text("", "number", _elite);
        _eliteDone = Sign("check", "gold", _elite, 34);
        // The pill has a tap of its own, so that it leads to the elite campaign while the rest of
        // the card leads to the normal one.
        _elite.Tap(HandleOnEliteClicked).NameAtRest("UI/CampaignScreen_Elite", "UI/CampaignScreen_Elite_Stars");
        // This call creates the badge without a source of news; ShowMore supplies that later. It
        // has to come before the next line, which uses the badge.
        SetupGreenDot(_elite, ref _eliteImprovements, null);
        // Takes the badge out of the pill's layout, where it would otherwise get a place in the
        // row like the signs and the stars.
        _eliteImprovements!.SceneObject.Add<LayoutElement>().Ignore = true;
    }

    protected override void ShowMore()
    {
        var elite = Elite;
        _elite.SceneObject.SetActive(elite != null);
        // Both marks are set before the early return below. For a missing elite campaign, ShowDone
        // hides the mark.
        ShowDone(_done, Campaign);
        ShowDone(_eliteDone, elite);
        // Collects the heroes required by whichever of the two campaigns is locked. If both are
        // locked and need A and B, and B and C, Distinct leaves three portraits instead of four.
        // Heroes that the player already has are shown as well, marked as unlocked. A null elite
        // campaign drops out at Where.
        foreach (var id in new[] { Campaign, elite }.Where(it => it?.IsLocked() == true).SelectMany(it => it?.UnlockConditionsConfig?.requiredUnits?.unlockedUnitIds ?? []).Distinct())
            WidgetPool.GetTrackedInstance(this, GuiId, WidgetPool.GetTemplate<CampaignHeroUnlockWidget>(PillHeight, PillHeight), _top.Transform).Size(PillHeight, PillHeight)
                .Show(id, Player.UnitProgression.HasUnitUnlocked(id), (unit, isUnlocked) => CampaignHeroUnlockWidget.LeadTo(unit, isUnlocked, Player.UnitProgression, ViewCommandExecutor));
        // What follows concerns only the content of the pill, which is hidden in this case.
        if (elite == null) return;
        var isLocked = elite.IsLocked();
        // Lock and stars exclude each other: a locked elite campaign shows the lock, an unlocked
        // one its star count, such as 12/45.
        _lock.SceneObject.SetActive(isLocked);
        _stars.SceneObject.SetActive(!isLocked);
        _stars.Text = $"{Numbers.Write(elite.GetTotalAmountOfStarsClaimedExcludingTutorialLevels())}/{Numbers.Write(elite.GetMaxAmountOfStars())}";
        // Passes the method, not a result, so that the badge gets its state from GetEliteNews.
        SetupGreenDot(_elite, ref _eliteImprovements, GetEliteNews);
        if (LinkedCampaignWidget.TakeUnlock(Campaign, elite)) _elite.Pop(Motion.Slow);
    }

    /// <summary>The badge gets room of its own, so that it covers none of the stars.</summary>
    private ImprovementState GetEliteNews()
    {
        // Looks up the elite campaign itself, because it is called without arguments by the badge.
        // A missing or locked one gives the default state, hence no badge.
        var news = Elite is { } elite && !elite.IsLocked() ? ImprovementCalculator.GetForCampaignGameModeButton(elite.CampaignType, elite.CampaignId) : default;
        // Asking for the news also changes the layout: with news the second padding grows from 16
        // to 44, which is 28 more for the badge, and without news it goes back.
        _elite.Padding = new(12, news.Level == ImprovementLevel.None ? 16 : 44, 4, 4);
        return news;
    }

    /// <summary>Marks a campaign of which all battles are won. The mark is golden when all stars are won, too.</summary>
    private static void ShowDone(Image tick, ICampaignProgression? campaign)
    {
        // Stays null for a missing campaign. Null matches neither of the two states, so the mark
        // is hidden.
        var state = campaign?.GetCampaignLockedState();
        tick.SceneObject.SetActive(state is CampaignLockedState.UnlockedFinished or CampaignLockedState.UnlockedCompleted);
        tick.Color = Theme.Color(state == CampaignLockedState.UnlockedCompleted ? "gold" : "green+20");
    }

    private void HandleOnEliteClicked()
    {
        // Recorded before any check, so that taps on a locked elite campaign are tracked as well.
        Menus.Tracking.GuiInteraction(GuiId.GameModes, GuiElementId, TrackingActionTypeId.GuiIsInteractedWith);
        if (Elite is not { } elite) return;
        // A locked elite campaign is not opened; a message at the pill gives the reason instead.
        if (elite.IsLocked()) FlyoutManager.ShowGenericMessage(LinkedCampaignWidget.GetReason(elite), _elite.SceneObject);
        else Open(elite);
    }

    private void Open(ICampaignProgression campaign) =>
        ViewCommandExecutor.ToCampaignOrShowFlyoutIfDlcNotDownloadedYet(RectTransform, true, campaign.CampaignType, campaign.CampaignId);
}

/// <summary>A mirror campaign. The first one is unlocked in the middle of another campaign instead of after one.</summary>
public sealed class GameModeMirrorCampaignSection : GameModeCampaignSection
{
    /// <summary>
    /// Only fills the number in the text below. Changing it doesn't change when the campaign is
    /// unlocked.
    /// </summary>
    private const int OpeningBattle = 12;

    /// <summary>
    /// Replaces only the usual rarity. A completed mirror campaign still becomes legendary, since
    /// Rarity checks that first.
    /// </summary>
    protected override string UsualRarity => "epic";
    /// <summary>
    /// PreviousCampaign searches only campaigns of the same type, so it is null for the first
    /// mirror campaign even though the player comes from another campaign. The text then names a
    /// battle; later mirror campaigns name their predecessor through the base class.
    /// </summary>
    protected override (string, string, (string, object?)[]) GetLockedFlyoutLoca() =>
        PreviousCampaign == null ? ("UI/GameModes_AfterBattle", "UI/GameMode_Screen_Mirror_Campaign_Unlock_Requirements", [("BATTLE_INDEX", OpeningBattle)]) : base.GetLockedFlyoutLoca();
}
