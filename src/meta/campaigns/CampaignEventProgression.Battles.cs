/*
 * Takes a battle from its start to victory or defeat, and handles raids, which give loot without a
 * fight. Each path first checks that the event and battle exist, then changes the local progress,
 * and sends the outcome to the game service. StartBattle comes first, because it creates the saved
 * state that CompleteBattle and FailBattle merely update. Victories and raids share
 * HandleLootRewards, AddHeroReleaseScore and SetPoints, which compare the new result with the
 * earlier stars and medal, so the saved state may be raised only after them.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// What happens when the player starts and ends battles. The server reckons the same, and its state replaces everything that is written here.
public sealed partial class CampaignEventProgression
{
    /// <summary>
    /// Appended to a hero's id in a saved lineup, to tell a borrowed hero from the player's own.
    /// </summary>
    private const string Borrowed = ":borrowed";

    /// <summary>The medal for a victory. Gold is for three stars in time and without a borrowed hero; the hardest battles give no other medal.</summary>
    public static int GetMasteryLevel(int numBorrowedUnits, bool hasLightningVictory, int stars, bool isExtremis)
    {
        // Gold is tested first and is open to both difficulties.
        if (hasLightningVictory && numBorrowedUnits == 0 && stars == 3) return 3;
        // Stars no longer matter here: on Standard, a one-star victory with no or one borrowed
        // hero gives silver, with two bronze, with three or more nothing. A three-star lightning
        // victory with one borrowed hero thus gives 2 on Standard but 0 on Extremis.
        return isExtremis ? 0 : numBorrowedUnits switch { <= 1 => 2, 2 => 1, _ => 0 };
    }

    /// <summary>
    /// The callback runs in every case, also when there is no event or the server reports an error,
    /// so it tells only that the request is over. Callers have to look at the selected campaign to
    /// learn whether it worked.
    /// </summary>
    public void SelectCampaignEvent(string campaignId, Action? onFinished)
    {
        if (GetLiveEvent() is not { liveEventId: var id })
        {
            onFinished?.Invoke();
            return;
        }
        // The id is taken before the request, so the answer is applied to the event that was asked
        // for, even if another one is current by then.
        _gameEventService.SelectCampaignEvent(id, campaignId, (answer, error) =>
        {
            // The event is looked up again, because the server's state may have replaced it meanwhile.
            if (error == null && answer?.selectedCampaign != null && _liveEventsProgression.GetLiveEvent(id) is { } liveEvent
                && liveEvent.TryGetComponent(out CampaignEventModuleData? module))
            {
                (module.selectedCampaign, module.campaigns) = (answer.selectedCampaign, []);
                // The attempts are cached by location, which is made of difficulty and node index
                // alone. Left in place, those of a former campaign would be taken for those of the
                // new one.
                _tokenProgressions.Clear();
                // The answer also brings the reward track that belongs to the choice, and it has
                // to be in the event before saving.
                _liveEventsProgression.AddModuleToEvent(liveEvent, new() { type = "progressRewardsEventModule", module = answer.rewards });
                _userProgressionSave.Save(UserProgressionSaveType.All);
            }
            onFinished?.Invoke();
        });
    }

    /// <summary>
    /// The callback gets false at once when the battle cannot start; otherwise it is handed on and
    /// answered with the server's reply.
    /// </summary>
    public void StartBattle(CampaignEventBattleLocation location, TempBattleData battleData, Action<bool>? callback)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out CampaignEventModuleData? module))
        {
            Refuse("Could not find campaign event when starting battle.");
            return;
        }
        if (module.selectedCampaign is not { } campaign)
        {
            Refuse("No campaign selected for campaign event when starting battle.");
            return;
        }
        if (GetBattle(location, campaign, liveEvent.liveEventId) is not { } battle)
        {
            Refuse("No battle found when starting battle.");
            return;
        }
        // Stamina is spent after all lookups, so a refused start costs nothing. Too little stamina
        // is an ordinary case and is not logged.
        if (!_staminaProgression.Spend(battle.Config.StaminaCost))
        {
            callback?.Invoke(false);
            return;
        }
        // Without this entry the end of the battle would find no state in which to count the win
        // or loss.
        EnsureBattleState(campaign, location);
        string campaignId = campaign.GetBattlesCampaignId(location.DifficultyMode);
        List<HeroDetailDto> heroes = battleData.Units ?? [];
        // Lineups are kept per campaign and slot: campaign "c1" with lineup 2 gives the key
        // "c1_2", and a borrowed hero "h" is stored as "h:borrowed".
        _unitProgression.SetBattleLineupLocally(
            $"{campaignId}_{battleData.LineupIndex}", [.. heroes.Select(hero => hero.borrowed ? hero.heroId + Borrowed : hero.heroId!)]);
        // Noted before the request goes out, and cleared again once the battle's end has been
        // reported.
        _battleReconciliationProgression.StartBattle(battleData.BattleId, GameMode.CampaignEvent, liveEvent.liveEventId);
        _gameEventService.StartCampaignEventLocation(
            location.NodeIndex, battleData.BattleId, StartBattleSource.RetryAfterDefeat, battleData.Units, cameFromWhereToFind: false, campaignId,
            liveEvent.liveEventId, battleData.LineupIndex, error => _services.AnswerStart(error, callback));

        // For cases in which the caller asked for something that does not exist; these are logged,
        // unlike missing stamina.
        void Refuse(string reason)
        {
            _logger.LogError(reason);
            callback?.Invoke(false);
        }
    }

    /// <summary>
    /// Gives the saved state of a battle and makes one with zero stars if there is none. For an
    /// unknown difficulty no list can be made, and the returned state then belongs to none.
    /// </summary>
    private CampaignEventBattleStateDto? EnsureBattleState(SelectedCampaignEventDataDto campaign, CampaignEventBattleLocation location)
    {
        if (campaign.GetBattleState(location) is { } known) return known;
        CampaignEventBattleStateDto state = new() { campaignNodeIndex = location.NodeIndex };
        (campaign.GetBattleStates(location.DifficultyMode) ?? campaign.CreateBattleStates(location.DifficultyMode))?.Add(state);
        // The attempts are counted in the new state from now on, so the old counter is dropped.
        _tokenProgressions.Remove(location);
        return state;
    }

    /// <summary>
    /// Turns a victory into loot, experience, quest progress and points, and returns the loot and
    /// points. Both are empty when the event or battle is gone.
    /// </summary>
    public CampaignBattleResult CompleteBattle(
        BattleEnd end, CampaignEventBattleLocation location, int stars, bool gotLightningVictory, bool cameFromWhereToFind, int difficultyIndex,
        LiveEventId liveEventId, int masteryLevel, int enemyPower)
    {
        if (Module is not { selectedCampaign: { } campaign } module || GetBattle(location, campaign, liveEventId) is not { } battle)
        {
            IgnoreEndedBattle("completing");
            return new(LootResult.Empty(), new());
        }
        // When End answers false, nothing is given, sent or saved.
        if (!end.Battle.End()) return new(LootResult.Empty(), new());
        // A victory uses up an attempt and a defeat does not, whereas stamina was already paid at
        // the start.
        GetCampaignTokenProgression(location)?.SpendDefaultAmount();
        // Has to run before the saved state is raised below: a reward for stars or a medal is due
        // only while the earlier result is lower.
        LootResult loot = HandleLootRewards(campaign, battle, stars, masteryLevel, gotLightningVictory, out int seed);
        AddHeroReleaseScore(
            loot, campaign, battle, enemyPower, difficultyIndex, gotLightningVictory, end.Statistics.GetAmountOfMainUnitsDeadOfPlayer());
        GrantXp(end.Xp, end.Battle);
        // Quests hear of the victory before the report is taken, because the report is built from
        // the quest events.
        _questEventHandler.BattleEnded(GameMode.CampaignEvent, BattleOutcome.Win, gotLightningVictory, end.Statistics);
        CompleteLocationParameterHelper report = end.TakeReport(_questEvents, _trackerProgression, seed, loot);
        // Also needs the earlier stars and medal, so it stays above the update of the state.
        CampaignEventBattleScoreBreakdown points = SetPoints(module, battle, gotLightningVictory, stars, masteryLevel);
        _gameEventService.CompleteCampaignEventLocation(
            report, location.NodeIndex, stars, gotLightningVictory, cameFromWhereToFind, campaign.GetBattlesCampaignId(location.DifficultyMode), difficultyIndex,
            liveEventId, masteryLevel, points.ToDto());
        _battleReconciliationProgression.ClearReconciliationData();
        // Results only ever improve: three stars and silver followed by a one-star win without a
        // medal stay at 3 and 2. The lightning victory is likewise set but never taken back, while
        // each win is counted.
        if (campaign.GetBattleState(location) is { } state)
        {
            (state.stars, state.mastery) = (Math.Max(state.stars, stars), Math.Max(state.mastery, masteryLevel));
            if (gotLightningVictory) state.lightningVictory = true;
            state.timesWon++;
        }
        _battlePassProgression.AddScorePointsForVictory(GameMode.Campaign);
        _userProgressionSave.Save(UserProgressionSaveType.All);
        return new(loot, points);
    }

    /// <summary>
    /// A defeat gives experience and counts as a loss, but brings no loot or points and uses up no
    /// attempt.
    /// </summary>
    public void FailBattle(
        BattleEnd end, CampaignEventBattleLocation location, bool cameFromWhereToFind, int difficultyIndex, bool isSurrender, LiveEventId liveEventId,
        bool hasSurrenderedBeforeDeployment)
    {
        if (hasSurrenderedBeforeDeployment)
        {
            // The battle was never fought. Progress of quests that waits to be sent goes with the next event.
            _battleReconciliationProgression.AbortCurrentBattle();
            return;
        }
        if (Module is not { } module)
        {
            IgnoreEndedBattle("failing");
            return;
        }
        if (!end.Battle.End()) return;
        // Stars and medal of earlier victories stay as they are.
        if (module.selectedCampaign.GetBattleState(location) is { } state) state.timesLost++;
        GrantXp(end.Xp, end.Battle);
        _questEventHandler.BattleEnded(GameMode.CampaignEvent, isSurrender ? BattleOutcome.Retreat : BattleOutcome.Fail, false, end.Statistics);
        // No loot was rolled, so the report carries the current seed instead of a renewed one.
        _gameEventService.FailCampaignEventLocation(
            end.TakeReport(_questEvents, _trackerProgression, _random.GetSeed(), LootResult.Empty()), location.NodeIndex, cameFromWhereToFind,
            module.selectedCampaign.GetBattlesCampaignId(location.DifficultyMode), difficultyIndex, liveEventId);
        _battleReconciliationProgression.ClearReconciliationData();
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    public bool CanRaidLocation(CampaignEventBattleLocation location, bool isLightningRaid) =>
        HasSelectedCampaign() && GetBattle(location, null) is { } battle && CanRaid(battle, isLightningRaid);

    /// <summary>
    /// The full price must be at hand: tickets, stamina and an attempt. A lightning raid also
    /// demands an earlier lightning victory. A battle without attempts data counts as one that
    /// cannot be raided.
    /// </summary>
    private bool CanRaid(CampaignEventBattleData battle, bool isLightningRaid) =>
        (!isLightningRaid || battle.State.LightningVictoryAchieved) && HasTicketsToRaidBattle(battle.Config.Location, isLightningRaid)
        && _staminaProgression.CanSpend(battle.Config.StaminaCost) && GetCampaignTokenProgression(battle.Config.Location)?.CanSpendDefaultAmount() == true;

    /// <summary>
    /// Gives the loot of a battle for tickets, stamina and an attempt. The saved stars, medal and
    /// number of wins do not change. If anything is missing, the result is empty and nothing has
    /// been spent.
    /// </summary>
    public LootResult RaidLocation(CampaignEventBattleLocation location, bool cameFromWhereToFind, bool isLightningRaid)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out CampaignEventModuleData? module))
        {
            LogNoEvent("completing");
            return LootResult.Empty();
        }
        if (module.selectedCampaign is not { } campaign || GetBattle(location, campaign, liveEvent.liveEventId) is not { } battle || !CanRaid(battle, isLightningRaid)
            || GetBattleInfo(location, null, null) is not { Battle: { } config } info)
        {
            return LootResult.Empty();
        }
        // Zero stars and no medal keep one-time medal rewards out, leaving the base loot and the
        // chance reward. A lightning raid is rolled like a lightning victory.
        LootResult loot = HandleLootRewards(campaign, battle, newStars: 0, newMastery: 0, isLightningRaid, out int seed);
        // There was no fight, so the score rests on the lightning victory won earlier and on no
        // heroes lost.
        AddHeroReleaseScore(loot, campaign, battle, info.EnemyPower, info.DifficultyIndex, battle.State.LightningVictoryAchieved, heroesLost: 0);
        GetCampaignTokenProgression(location)?.SpendDefaultAmount();
        _resourceProgression.ReduceResourceLocally(ResourceType.raidTicket, GetRaidingTicketCost(isLightningRaid));
        // The answer can be ignored, as CanRaid has already tested that the stamina is there.
        _staminaProgression.Spend(battle.Config.StaminaCost);
        // Must precede the request below, which claims the quest changes and would otherwise leave
        // out those of this raid.
        _questEventHandler.LocationRaided(GameMode.CampaignEvent, location.NodeIndex, config.GetAllEnemies(TeamId.Team1_Default), isLightningRaid);
        CampaignEventBattleScoreBreakdown points = SetPoints(module, battle, lightningVictory: false, stars: 0, masteryLevel: 0);
        _gameEventService.RaidCampaignEventLocation(
            location.NodeIndex, seed, _questEvents.ClaimQuestChanges(), _trackerProgression.ClaimTrackerChanges(), GetRewards(loot), cameFromWhereToFind,
            campaign.GetBattlesCampaignId(location.DifficultyMode), liveEvent.liveEventId, info.DifficultyIndex, points.ToDto(), isLightningRaid);
        _battlePassProgression.AddScorePointsForRaid(GameMode.Campaign);
        _userProgressionSave.Save(UserProgressionSaveType.All);
        return loot;
    }

    /// <summary>The battle is removed, because the next start would otherwise report it as left.</summary>
    private void IgnoreEndedBattle(string what)
    {
        LogNoEvent(what);
        _battleReconciliationProgression.ClearReconciliationData();
    }

    private void LogNoEvent(string what) => _logger.LogError(
        "Failed getting campaign event live event when {0} location. Not updating state or sending to server...", what);

    /// <summary>
    /// Collects the loot tables that are due and rolls them. The seed is handed out because the
    /// request to the server has to name the one used for this roll.
    /// </summary>
    private LootResult HandleLootRewards(
        SelectedCampaignEventDataDto campaign, CampaignEventBattleData battle, int newStars, int newMastery, bool lightningVictory, out int seed)
    {
        List<Loot> loots = [];
        battle.Config.Loot.AddBaseLoot(loots);
        battle.Config.Loot.AddRewardedStarRewards(loots, newStars, battle.State.Stars);
        // The medal in the battle's state is still the earlier one; at silver, a new gold adds
        // just the gold reward.
        battle.Config.MasteryLoot.AddRewardedMasteryRewards(loots, newMastery, CampaignEventExtensions.GetMasteryLevelFromCampaignEventMedal(battle.State.Medal));
        AddChanceReward(campaign, battle.Config, loots);
        // Renewed right before rolling, so that the seed belongs to this loot alone.
        seed = _random.Renew();
        LootResult result = _lootProgression.ProcessBattleRewardsLocally(
            GameMode.CampaignEvent, _random, loots, lightningVictory, 0, LootSource.CampaignEvent, battle.LiveEventId);
        // Counts by index because entries are replaced, which a foreach over the same list would
        // not survive.
        for (int i = 0; i < result.Rewards.Count; i++)
        {
            if (result.Rewards[i].Source is not (LootSource.CampaignEventMedalBronze or LootSource.CampaignEventMedalSilver or LootSource.CampaignEventMedalGold)) continue;
            // Medal rewards carry the points configuration of their battle along; the other
            // rewards stay untouched.
            result.Rewards[i] = result.Rewards[i] with { AdditionalLootSourceData = new CampaignEventAdditionalLootSourceData(GetPointsConfig(battle)) };
        }
        return result;
    }

    /// <summary>Adds points for the event of a new hero while that event is active.</summary>
    private void AddHeroReleaseScore(
        LootResult loot, SelectedCampaignEventDataDto campaign, CampaignEventBattleData battle, int enemyPower, int difficultyIndex, bool lightningVictory, int heroesLost)
    {
        if (!_heroReleaseEventProgression.GetActiveLiveEventComponent(out HeroReleaseEventModuleData? release)) return;
        ScorePointConfig config = release.scorePointConfig;
        int stamina = battle.Config.StaminaCost;
        (int min, int max) = config.GetCampaignScoreRange(_unitProgression, stamina, GetMaxStaminaCost(campaign), enemyPower);
        // The score becomes one more reward in the loot, so call this before the loot is put into
        // a request. The range passed along comes from the stamina cost, the campaign's highest
        // stamina cost and the enemy's power.
        loot.Rewards.Add(_heroReleaseEventProgression.AddScorePoints(
            config.GetCampaignScore(_unitProgression, stamina, enemyPower, difficultyIndex, lightningVictory, heroesLost), GameMode.CampaignEvent, max, min,
            config.GetPowerScore(_unitProgression, enemyPower), Rarity.Common));
    }

    /// <summary>Gives heroes their experience; borrowed heroes get none.</summary>
    private void GrantXp(Dictionary<string, int> unitsXp, TempBattleData battleData)
    {
        foreach (var (unit, xp) in unitsXp)
        {
            // A hero counts as lent only if the lineup has no copy of the player's own. With a
            // borrowed and an owned copy of the same hero, the experience is given.
            bool isLent = battleData.Units?.Exists(hero => hero.heroId == unit && hero.borrowed) == true
                && !battleData.Units.Exists(hero => hero.heroId == unit && !hero.borrowed);
            // Heroes that the player has not unlocked are passed over.
            if (!isLent && _unitProgression.HasUnitUnlocked(unit)) _unitProgression.GrantXpLocally(unit, xp);
        }
    }

    /// <summary>
    /// Flattens the rewards and keeps those of type Reward; entries of other types are left out of
    /// the request.
    /// </summary>
    private static List<Reward> GetRewards(LootResult result) => [.. result.Rewards.IterateOverRewards().OfType<Reward>()];

    /// <summary>
    /// Reckons the points by setting the result before against the result now, adds them to the
    /// event and returns the breakdown for the request. Raids pass zero stars and no medal.
    /// </summary>
    private CampaignEventBattleScoreBreakdown SetPoints(CampaignEventModuleData module, CampaignEventBattleData battle, bool lightningVictory, int stars, int masteryLevel)
    {
        CampaignEventBattleScoreBreakdown points = CampaignEventsPointsCalculator.GetPointsGained(
            battle.Config.Location.DifficultyMode, IsChallenge(battle), battle.State.LightningVictoryAchieved, lightningVictory, battle.State.Stars, stars,
            CampaignEventExtensions.GetMasteryLevelFromCampaignEventMedal(battle.State.Medal), masteryLevel, module.progressPoints, GetPointsBonusAmount(), _logger);
        // The bonus is part of the sum, so it must not be added again by callers.
        int progress = points.Sum(excludeBonus: false);
        module.AddCurrentProgress(progress, null);
        if (progress > 0) module.ecBonusPayouts++;
        _userProgressionSave.Save(UserProgressionSaveType.All);
        return points;
    }

    // For developers

    /// <summary>Marks the battles that lead to the given one as won, and no others.</summary>
    public void CheatSetCompletedBattleIndex(CampaignEventBattleLocation untilLocation)
    {
        if (GetSelectedCampaign() is not { } campaign)
        {
            _logger.LogError("No campaign selected for campaign event when setting its completed battles.");
            return;
        }
        CampaignEventDifficultyMode mode = untilLocation.DifficultyMode;
        _gameEventService.CheatCampaignEventSetCompletedBattleIndex(untilLocation.NodeIndex, new(campaign.eventCampaignId), campaign.GetBattlesCampaignId(mode));
        // Maps each battle that must be won to the most stars demanded of it. The target is
        // entered so that a path leading back to it does not queue it again.
        Dictionary<int, int> stars = new() { [untilLocation.NodeIndex] = 1 };
        Queue<int> open = new([untilLocation.NodeIndex]);
        while (open.TryDequeue(out int index))
        {
            foreach (CampaignNodeLockDto needed in campaign.GetBattleNode(index, mode)?.unlockedBy ?? [])
            {
                // An index is queued only when first seen, so the search ends even if battles
                // demand each other. If battle 5 needs 2 stars in 3 and 1 in 4, and battle 4 needs
                // 3 stars in 3, then battle 3 is raised from 2 to 3 and visited once.
                if (!stars.TryGetValue(needed.index, out int known)) open.Enqueue(needed.index);
                stars[needed.index] = Math.Max(known, needed.stars);
            }
        }
        // The target should be open but not won, so it leaves the map, and its saved state is
        // removed with the others below.
        stars.Remove(untilLocation.NodeIndex);
        campaign.GetBattleStates(mode)?.RemoveAll(state => !stars.ContainsKey(state.campaignNodeIndex));
        foreach (var (index, demanded) in stars)
        {
            if (EnsureBattleState(campaign, new(mode, index)) is not { } state) continue;
            // Stars already won beyond the demand are kept.
            state.stars = Math.Max(state.stars, demanded);
            state.timesWon++;
        }
        ForgetAttempts();
    }

    public void CheatResetCampaignState(string campaignEventId)
    {
        _gameEventService.CheatCampaignEventResetCampaignState(new(campaignEventId));
        if (GetSelectedCampaign() is not { } campaign) return;
        // A new state also sets the event's points back to 0, not just the battles.
        campaign.selectedCampaignState = new() { standardBattles = [], extremisBattles = [] };
        ForgetAttempts();
    }

    /// <summary>
    /// Cached attempts write into the saved state they were made for. Once that state is replaced
    /// or removed they must go, or later changes would be lost with it. Listeners are told
    /// afterwards, so they read fresh values.
    /// </summary>
    private void ForgetAttempts()
    {
        _tokenProgressions.Clear();
        OnStateUpdated?.Invoke();
    }
}
