/*
 * Turns a quest task into links to the places where the player can make progress on it.
 * GetWidgetData takes a list from the pool, lets AddLinks fill it by task type, removes repeated
 * campaign battles and sorts open places first. Task types that AddLinks does not list itself go
 * on to AddLinksOfFactions. Small helpers add one place each and check events, unlocks or enemies
 * where that is needed. The list is passed from method to method, and nothing is kept between
 * calls.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Finds the pages on which a quest can be advanced.</summary>
public interface IQuestQuickLinksWidgetUtil
{
    /// <summary>Returns the pages, the open ones first. The caller has to return the list to its pool.</summary>
    List<WhereToFindData> GetWidgetData(QuestTask questTask);
}

/// <inheritdoc cref="IQuestQuickLinksWidgetUtil"/>
public sealed class QuestQuickLinksWidgetUtil(
    IWhereToFindUtil whereToFindUtil, ILinearHeroEventProgression linearHeroEventProgression, IWavesProgression wavesProgression, ITimeSource timeSource,
    ILegendaryEventProgression legendaryEventProgression, IKalnLogger logger, IFeatureUnlocker featureUnlocker, ISyncPvpProgression syncPvpProgression,
    IGuildBossProgression guildBossProgression, ITreasureBeachProgression treasureBeachProgression, IUnitProgression unitProgression,
    IPlayerProgression playerProgression) : IQuestQuickLinksWidgetUtil
{
    /// <summary>From this power level on, the battles of the campaign are too slow a way to deal damage.</summary>
    private const int PowerLevelOfAdvancedPlayers = 10;
    /// <summary>
    /// For SlayEnemiesOfFaction, these two factions lead to a mode of their own: the first to the
    /// waves instead of the campaigns, the second to the treasure beach in addition to them.
    /// </summary>
    private const string FactionOfWaves = "Vharrids", FactionOfTreasureBeach = "Grukks";

    public List<WhereToFindData> GetWidgetData(QuestTask questTask)
    {
        // Returned even if AddLinks throws, so the caller has a list to release in that case too.
        List<WhereToFindData> links = ListPool<WhereToFindData>.Get();
        try
        {
            AddLinks(links, questTask);
        }
        catch (Exception e)
        {
            // The pages that were found before the error are still useful.
            logger.Log(
                "Caught an exception in GetWidgetData", LogTopic.QuestQuickLinks, LogLevel.Error, StackDict.New("e", e, "questTask.TaskType()", questTask.TaskType()));
        }
        // The searches for the latest and the easiest battle can end at the same one. Type,
        // campaign and index together identify a battle, and other kinds of links are not
        // compared.
        HashSet<(CampaignType, string, int)> battles = [];
        // Add returns false for a battle that is already in the set, so the first link to it stays
        // and later ones go.
        links.RemoveAll(link => link.Source() is WhereToFind_CampaignBattleLocation_Data { Location: var battle }
            && !battles.Add((battle.CampaignType, battle.CampaignId, battle.LocationIndex)));
        // Comes last, because several helpers, such as AddPvp and AddWaves, add their link without
        // asking whether the mode is unlocked.
        WhereToFindUtil.SortAvailableLocationsFirst(links, featureUnlocker);
        return links;
    }

    /// <summary>
    /// Adds nothing if a task lacks a parameter that its case needs; that is not treated as an
    /// error.
    /// </summary>
    private void AddLinks(List<WhereToFindData> links, QuestTask task)
    {
        TaskParametersDto? parameters = task.TaskParameters();
        switch (task.TaskType())
        {
            case QuestTaskType.WinCampaignBattles:
                AddCampaigns(links);
                AddRaids(links);
                break;
            case QuestTaskType.SlayEnemiesWithRangedAttacks or QuestTaskType.SlayEnemiesWithMeleeAttacks or QuestTaskType.SlayEnemiesWithTrait
                or QuestTaskType.SlayEnemies or QuestTaskType.SlayEnemiesFromHigherElevation or QuestTaskType.ScoreCrits or QuestTaskType.ScoreBlocks:
                AddWaves(links);
                AddPvp(links);
                whereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle(links);
                break;
            // An active hero event is put first, and no campaign battle is offered for these
            // tasks.
            case QuestTaskType.DealDamage or QuestTaskType.WinBattlesWithHero or QuestTaskType.DealDamageWithHero or QuestTaskType.DealAbilityDamageWithHero
                or QuestTaskType.SlayEnemiesWithHero or QuestTaskType.UseAbilityWithHero or QuestTaskType.DealDamageOfProfileType or QuestTaskType.SlayEnemiesWithDamageProfile:
                AddLinearHeroEvent(links);
                AddPvp(links);
                AddWaves(links);
                break;
            case QuestTaskType.DealAbilityDamage:
                AddLinearHeroEvent(links);
                // A player of power level 9 still gets the campaign battle, one of level 10 does
                // not.
                if (playerProgression.GetPowerLevel().GetValue() < PowerLevelOfAdvancedPlayers) whereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle(links);
                AddPvp(links);
                AddWaves(links);
                break;
            case QuestTaskType.ApplyUpgrades:
                // The link to a particular hero goes first; the general hero screen follows in any
                // case, so there is a link even if no hero was found.
                whereToFindUtil.AddHeroForUpgrade(links, task);
                Add(links, new WhereToFind_HeroDetailScreenOverview_Data());
                break;
            case QuestTaskType.UpgradeAbility:
                whereToFindUtil.AddStrongestHeroWithAvailableAbilityUpgrade(links);
                Add(links, new WhereToFind_HeroDetailScreenOverview_Data());
                break;
            case QuestTaskType.WinLightningVictories:
                AddLinearHeroEvent(links);
                whereToFindUtil.AddEasiestUnsolvedCampaignBattleOrLatestBattle(links);
                whereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle(links);
                break;
            case QuestTaskType.PlayPvpBattles: AddPvp(links); break;
            case QuestTaskType.PlayBattlesInGameMode:
                // Campaign means campaigns of any type here, together with raids, so it does not
                // go through AddGameMode, which would limit it to the standard type.
                if (parameters?.gameMode == GameMode.Campaign)
                {
                    AddCampaigns(links);
                    AddRaids(links);
                }
                else if (parameters?.gameMode is { } gameMode) AddGameMode(links, gameMode);
                break;
            case QuestTaskType.DealDamageInGameModes or QuestTaskType.ScoreHitsInGameModes or QuestTaskType.ScoreCritsInGameModes or QuestTaskType.AttackUnitsInGameModes:
                // The links follow the order of the modes in the task; a missing list adds none.
                foreach (GameMode mode in parameters?.gameModes ?? []) AddGameMode(links, mode);
                break;
            case QuestTaskType.PlayBattlesInGameModeWithTrack: AddTrack(links, parameters?.gameMode, parameters?.gameModeTrack); break;
            case QuestTaskType.HealHealth:
                bool hasWaves = featureUnlocker.HasUnlockedWaves();
                if (hasWaves) AddWaves(links);
                // The search stands first in the condition, so it runs even if the waves are
                // unlocked. PvP is the last resort: it is added only if the search returns false
                // and there are no waves. With waves unlocked and nothing found, the link to the
                // waves stands alone.
                if (!whereToFindUtil.AddLatestUnsolvedCampaign1MirrorBattleOrPvp(links) && !hasWaves) AddPvp(links);
                break;
            case QuestTaskType.RaidBattles: AddRaids(links); break;
            case QuestTaskType.SpendStamina:
                whereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle(links);
                AddRaids(links);
                break;
            case QuestTaskType.UseAbility:
                AddPvp(links);
                whereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle(links);
                break;
            case QuestTaskType.WinBattlesWithoutDamageProfile or QuestTaskType.WinBattlesWithoutTrait:
                AddLegendaryEvent(links);
                AddPvp(links);
                break;
            case QuestTaskType.WinBattlesWithoutUsingSummons:
                AddLegendaryEvent(links);
                AddPvp(links);
                whereToFindUtil.AddEasiestUnsolvedCampaignBattleOrLatestBattle(links);
                break;
            case QuestTaskType.TraverseHexes:
                AddTreasureBeach(links);
                whereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle(links);
                AddPvp(links);
                break;
            case QuestTaskType.Overkill:
                AddWaves(links);
                whereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle(links);
                AddPvp(links);
                break;
            case QuestTaskType.Summon:
                AddPvp(links);
                whereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle(links);
                AddWaves(links);
                break;
            case QuestTaskType.DefeatWaves:
                AddLegendaryEvent(links);
                AddWaves(links);
                break;
            case QuestTaskType.JoinGuild: Add(links, new WhereToFind_GuildScreen_Data()); break;
            case QuestTaskType.BeatLevelOfCampaign:
                // Both the type and the id of the campaign are needed. A task with a maximum
                // progress of 5 passes on 4.
                if (parameters is { campaignType: { } campaignType, campaignId: { } campaignId })
                {
                    whereToFindUtil.AddNextUnsolvedCampaignBattle(links, campaignType, campaignId, task.MaxProgress() - 1);
                }
                break;
            case QuestTaskType.UnlockUnit:
                if (parameters?.heroId is { } hero)
                {
                    whereToFindUtil.AddAllLocationsWhereYouCanFindAReward(links, hero, ResourceCategory.Shards, unitProgression.GetUnitOfAnyKind(hero, stripLevel: true));
                }
                break;
            case QuestTaskType.CompleteQuestOfType:
                // The names have to match exactly, including case; any other type of quest gets no
                // link.
                if (parameters?.missionType == "Guild") Add(links, new WhereToFind_GuildQuestsLocation_Data());
                else if (parameters?.missionType == "Normal") Add(links, new WhereToFind_QuestLocation_Data(WhereToFindQuestLocation.RegularQuest));
                else if (parameters?.missionType == "BattlePass") Add(links, new WhereToFind_QuestLocation_Data(WhereToFindQuestLocation.BattlePassQuest));
                break;
            case QuestTaskType.DealDamageToFaction:
                // An empty id is treated like a missing one, as there would be no faction to
                // filter by.
                if (!string.IsNullOrEmpty(parameters?.factionId)) AddEnemies(links, new UnitWithFactionFilter(parameters.factionId));
                break;
            case QuestTaskType.SlayEnemiesOfTrait:
                if (parameters?.trait is { } trait) AddEnemies(links, new UnitWithTraitFilter(trait));
                break;
            case QuestTaskType.SlayEnemiesOfUnitId:
                if (!string.IsNullOrEmpty(parameters?.unitId)) AddEnemies(links, new UnitWithQuestUnitIdFilter(parameters.unitId));
                break;
            // A type that neither switch knows ends up without links, so a new task type needs a
            // case in one of them.
            default: AddLinksOfFactions(links, task.TaskType(), parameters?.factionId, parameters?.factionTrait); break;
        }
    }

    private void AddLinksOfFactions(List<WhereToFindData> links, QuestTaskType type, string? factionId, UnitTrait? factionTrait)
    {
        switch (type)
        {
            // Without a faction the case does not apply, and the task gets no links, unlike
            // SlayEnemiesWithFaction below, which still offers the hero event.
            case QuestTaskType.WinBattlesWithFactionLineup when factionId != null:
                AddLinearHeroEvent(links, factionId);
                AddDeployable(links, factionId);
                break;
            case QuestTaskType.SlayEnemiesWithFaction:
                AddLinearHeroEvent(links);
                if (factionId != null) AddDeployable(links, factionId);
                break;
            case QuestTaskType.UseAbilityWithFaction:
                AddLinearHeroEvent(links);
                AddPvp(links);
                // The guild boss stands in only if no campaign battle with the faction was found.
                // The direct call is needed for its result, which AddDeployable does not return.
                if (factionId != null && !whereToFindUtil.AddLatestUnsolvedCampaignBattleWithDeployableFaction(links, factionId)) AddGuildBoss(links);
                break;
            case QuestTaskType.SlayEnemiesOfFaction:
                AddAnyHeroEvent(links);
                // Without a faction only the hero event can be offered, since the searches below
                // need an id.
                if (factionId == null) break;
                // Ends the case early, so neither campaign battles nor PvP are added for this
                // faction.
                if (factionId == FactionOfWaves)
                {
                    AddWaves(links);
                    // The boss is offered only if it belongs to the faction itself, and only once
                    // the mode is unlocked.
                    if (featureUnlocker.HasUnlockedGuildBoss() && guildBossProgression.GetBossFactionId() == factionId) Add(links, new WhereToFind_GuildBossLocation_Data());
                    break;
                }
                if (factionId == FactionOfTreasureBeach) AddTreasureBeach(links);
                // The single | makes both searches run, so both battles are added if they exist;
                // with || a first hit would skip the second search. PvP follows only if both
                // return false.
                if (!(whereToFindUtil.AddLatestUnsolvedCampaignBattleWithEnemiesOfFaction(links, factionId)
                    | whereToFindUtil.AddEasiestUnsolvedCampaignBattleWithEnemiesOfFaction(links, factionId))) AddPvp(links);
                break;
            // Without a trait no case applies and no link is added.
            case QuestTaskType.UseAbilityWithFactionTrait when factionTrait is { } trait:
                AddPvp(links);
                AddDeployable(links, trait);
                break;
            case QuestTaskType.WinBattlesWithFactionTraitLineup:
                AddAnyHeroEvent(links);
                if (factionTrait is { } lineup) AddDeployable(links, lineup);
                break;
            case QuestTaskType.SlayEnemiesWithFactionTrait:
                AddAnyHeroEvent(links);
                // Needs a track that fits the trait, and the link leads to that very track.
                // Without one, the hero event and PvP remain.
                if (factionTrait is { } own && wavesProgression.GetTrackIndexForFactionTrait(own) is { } track) AddWaves(links, track);
                AddPvp(links);
                break;
            case QuestTaskType.SlayEnemiesOfFactionTrait:
                AddAnyHeroEvent(links);
                // Tharix goes to the waves and the treasure beach. Chaos and Dominion get campaign
                // battles, searched for as a side effect of the condition below, with PvP if
                // neither search succeeds. For other traits only the hero event is left.
                if (factionTrait == UnitTrait.Tharix)
                {
                    AddWaves(links);
                    AddTreasureBeach(links);
                }
                else if (factionTrait is UnitTrait.Chaos or UnitTrait.Dominion
                    && !(whereToFindUtil.AddLatestUnsolvedCampaignBattleWithEnemiesOfFactionTrait(links, factionTrait.Value)
                        | whereToFindUtil.AddEasiestUnsolvedCampaignBattleWithEnemiesOfFactionTrait(links, factionTrait.Value))) AddPvp(links);
                break;
        }
    }

    /// <summary>
    /// A mode that is not listed adds nothing. The campaign modes are each limited to their own
    /// type, and raids are not included.
    /// </summary>
    private void AddGameMode(List<WhereToFindData> links, GameMode gameMode)
    {
        switch (gameMode)
        {
            case GameMode.Campaign: AddCampaigns(links, CampaignType.Standard); break;
            case GameMode.EliteCampaign: AddCampaigns(links, CampaignType.Elite); break;
            case GameMode.MirrorCampaign: AddCampaigns(links, CampaignType.Mirror); break;
            case GameMode.MirrorEliteCampaign: AddCampaigns(links, CampaignType.EliteMirror); break;
            case GameMode.GuildBoss: AddGuildBoss(links); break;
            case GameMode.TreasureBeach: AddTreasureBeach(links); break;
            case GameMode.Waves: AddWaves(links); break;
            case GameMode.PvP: AddPvp(links); break;
            case GameMode.LinearHeroEvent: AddLinearHeroEvent(links); break;
            case GameMode.LegendaryEvent: AddLegendaryEvent(links); break;
            case GameMode.SyncPVP: AddSyncPvp(links); break;
        }
    }

    private void AddTrack(List<WhereToFindData> links, GameMode? gameMode, string? grandAlliance)
    {
        if (grandAlliance == null) return;
        // The track only decides here whether the treasure beach is offered. For the waves it also
        // becomes the target of the link.
        if (gameMode == GameMode.TreasureBeach && treasureBeachProgression.GetTrackIndexForFactionTrait(GrandAlliance.GetTrait(grandAlliance)) != null)
        {
            AddTreasureBeach(links);
        }
        else if (gameMode == GameMode.Waves && wavesProgression.GetTrackIndexForFactionTrait(GrandAlliance.GetTrait(grandAlliance)) is { } track) AddWaves(links, track);
    }

    /// <summary>Adds all places where such enemies appear.</summary>
    private void AddEnemies(List<WhereToFindData> links, IUnitFilter enemies)
    {
        // The helpers called with the filter check for themselves whether such enemies appear.
        AddLinearHeroEvent(links, enemies);
        AddSyncPvp(links, enemies);
        AddLegendaryEvent(links, enemies);
        AddGuildBoss(links, enemies);
        // AddWaves and AddTreasureBeach know no filter, so it is applied here. The unlock is asked
        // first, which spares the search through the battles of a closed mode.
        if (featureUnlocker.HasUnlockedWaves() && wavesProgression.HasAnyEnemyInAnyPlayableBattleMatchingFilter(enemies)) AddWaves(links);
        if (featureUnlocker.HasUnlockedTreasureBeach() && treasureBeachProgression.HasAnyEnemyInAnyPlayableBattleMatchingFilter(enemies)) AddTreasureBeach(links);
        // Both searches may find the same battle; GetWidgetData then keeps one link.
        whereToFindUtil.AddLatestUnsolvedOrPlayableCampaignBattleMatchingFilter(links, enemies);
        whereToFindUtil.AddEasiestUnsolvedOrPlayableCampaignBattleMatchingFilter(links, enemies);
    }

    // Campaigns

    private void AddCampaigns(List<WhereToFindData> links)
    {
        // The battle reached last goes in before the easiest one, so if both are the same, the
        // first link is the one that survives.
        whereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle(links);
        whereToFindUtil.AddEasiestUnsolvedCampaignBattleOrLatestBattle(links);
    }

    private void AddCampaigns(List<WhereToFindData> links, CampaignType campaignType)
    {
        whereToFindUtil.AddLatestUnsolvedOrLatestCampaignBattle(links, campaignType);
        whereToFindUtil.AddEasiestUnsolvedCampaignBattleOrLatestBattle(links, campaignType);
    }

    private void AddRaids(List<WhereToFindData> links)
    {
        // The boss battle is added first. Whether either search finds something is not passed on,
        // so callers cannot tell if there are raids.
        whereToFindUtil.AddLatestThreeMedalBossBattleWithAttemptsLeft(links);
        whereToFindUtil.AddLatestThreeMedalBattleWithANeededUpgradeWithAttemptsLeft(links);
    }

    /// <summary>
    /// Drops the results of both searches, so it suits tasks that need no substitute if nothing is
    /// found.
    /// </summary>
    private void AddDeployable(List<WhereToFindData> links, string factionId)
    {
        whereToFindUtil.AddLatestUnsolvedCampaignBattleWithDeployableFaction(links, factionId);
        whereToFindUtil.AddEasiestUnsolvedCampaignBattleWithDeployableFaction(links, factionId);
    }

    private void AddDeployable(List<WhereToFindData> links, UnitTrait factionTrait)
    {
        whereToFindUtil.AddLatestUnsolvedCampaignBattleWithDeployableFactionTrait(links, factionTrait);
        whereToFindUtil.AddEasiestUnsolvedCampaignBattleWithDeployableFactionTrait(links, factionTrait);
    }

    // Other modes

    private static void Add(List<WhereToFindData> links, IWhereToFindData source) => links.Add(new(source, 100));
    /// <summary>
    /// Added whether or not PvP is unlocked; the sorting in GetWidgetData takes care of closed
    /// places.
    /// </summary>
    private static void AddPvp(List<WhereToFindData> links) => Add(links, new WhereToFind_PvpLocation_Data());
    /// <summary>
    /// Without a track given, the link leads to track 0.
    /// </summary>
    private static void AddWaves(List<WhereToFindData> links, int track = 0) =>
        Add(links, new WhereToFind_WavesLocation_Data(track, WhereToFindWavesLocationType.QuickLink, ResourceCategory.Shards, null, null));
    private static void AddTreasureBeach(List<WhereToFindData> links) => Add(links, new WhereToFind_TreasureBeachLocation_Data(0));

    /// <summary>
    /// Unlike PvP and the waves, a locked guild boss gets no link at all. As &amp;&amp; binds more
    /// tightly than ||, the enemies are looked up only if the mode is unlocked and a filter was
    /// given.
    /// </summary>
    private void AddGuildBoss(List<WhereToFindData> links, IUnitFilter? enemies = null)
    {
        if (!featureUnlocker.HasUnlockedGuildBoss() || enemies != null && !guildBossProgression.HasAnyEnemyInAnyPlayableBattleMatchingFilter(enemies)) return;
        Add(links, new WhereToFind_GuildBossLocation_Data());
    }

    // Events

    /// <summary>Adds one of the two hero events. An event that is announced or over has no page, but still keeps the other one from being added.</summary>
    private void AddAnyHeroEvent(List<WhereToFindData> links)
    {
        if (!AddLinearHeroEvent(links)) AddLegendaryEvent(links);
    }

    private bool AddLinearHeroEvent(List<WhereToFindData> links) => AddLinearHeroEvent(links, () => true);
    /// <summary>
    /// A missing list of factions gives null, which differs from false, so the event is offered.
    /// Only a list that lacks the faction keeps it out.
    /// </summary>
    private void AddLinearHeroEvent(List<WhereToFindData> links, string factionId) =>
        AddLinearHeroEvent(links, () => linearHeroEventProgression.GetDeployableFactions()?.Contains(factionId) != false);
    private void AddLinearHeroEvent(List<WhereToFindData> links, IUnitFilter enemies) =>
        AddLinearHeroEvent(links, () => linearHeroEventProgression.HasAnyEnemyInAnyPlayableBattleMatchingFilter(enemies));

    /// <returns>Whether there is an event.</returns>
    private bool AddLinearHeroEvent(List<WhereToFindData> links, Func<bool> isUseful)
    {
        // Without a visible event the condition is not asked, and AddAnyHeroEvent goes on to the
        // legendary event.
        if (!linearHeroEventProgression.GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _)) return false;
        // The state is checked first, so isUseful runs only for an active event. If either fails,
        // no link is added, yet the result is still true.
        if (IsActive(liveEvent) && isUseful())
        {
            Add(links, new WhereToFind_LinearHeroEventLocation_Data(linearHeroEventProgression, null, null, LinearHeroEventLocationViewType.QuickLinks));
        }
        return true;
    }

    /// <summary>
    /// Without a filter an active event is enough; with one, a playable battle also has to contain
    /// a matching enemy. Nothing is returned, as no caller needs a substitute for this event.
    /// </summary>
    private void AddLegendaryEvent(List<WhereToFindData> links, IUnitFilter? enemies = null)
    {
        if (legendaryEventProgression.GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out _) && IsActive(liveEvent)
            && (enemies == null || legendaryEventProgression.HasAnyEnemyInAnyPlayableBattleMatchingFilter(enemies)))
        {
            Add(links, new WhereToFind_LegendaryEventLocation_Data(legendaryEventProgression, 0));
        }
    }

    private void AddSyncPvp(List<WhereToFindData> links, IUnitFilter? enemies = null)
    {
        // The event and the module are read only after the method has returned true, which is what
        // the ! marks rely on. The module matters only if a filter is given.
        if (syncPvpProgression.TryGetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out SyncPvpEventModuleData? module, out _) && IsActive(liveEvent!)
            && (enemies == null || syncPvpProgression.HasEnemyMatchingFilter(module!, enemies)))
        {
            Add(links, new WhereToFind_SyncPvpLocation_Data());
        }
    }

    /// <summary>
    /// A visible event may be announced or already over, so visibility alone is not enough for a
    /// link.
    /// </summary>
    private bool IsActive(LiveEventProgressionData liveEvent) => liveEvent.GetState(timeSource) == LiveEventState.Active;
}
