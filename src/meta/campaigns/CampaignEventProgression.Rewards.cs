/*
 * Works out what a battle demands in attempts, tickets and stamina, and which rewards and points
 * it can still give. The checks and costs serve the start and raid paths, while the lists of
 * possible rewards gather loot in the same order as HandleLootRewards, so a change to one usually
 * has to be made in the other. Attempts are cached per location and write through to the event's
 * saved state. The bonus methods answer 0 or false when there is no event or bonus.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

// What battles cost and give
public sealed partial class CampaignEventProgression
{
    /// <summary>
    /// The stars a battle must have before it counts as unlocked for raiding, and the price of an
    /// ordinary raid.
    /// </summary>
    private const int StarsToRaid = 3, TicketsPerRaid = 1;

    /// <summary>Keeps the attempts of a battle in the event's state, with which they are saved.</summary>
    private sealed class SavedAttempts : CampaignTokenProgressionData
    {
        /// <summary>
        /// The same object that the event's state holds, not a copy; that is how changes reach the
        /// save.
        /// </summary>
        private readonly DailyAttemptsDto _saved;

        /// <summary>
        /// The field is set before the sync, because SetAmountAtServerTime needs it should the base
        /// class call it while syncing.
        /// </summary>
        public SavedAttempts(CampaignConfigDto config, DailyAttemptsDto saved) : base(config)
        {
            _saved = saved;
            SyncFromPlayerState(saved);
        }

        /// <summary>
        /// Mirrors each change into the saved object, with the server time as milliseconds in text
        /// form.
        /// </summary>
        public override void SetAmountAtServerTime(int amount, DateTime serverTime)
        {
            base.SetAmountAtServerTime(amount, serverTime);
            (_saved.currentAmount, _saved.lastUpdateAt) = (amount, $"{serverTime.ToMillisecondTimestamp<Server>().ToLong()}");
        }
    }

    // Costs

    public bool IsRaidingUnlocked(CampaignEventBattleLocation location, string? specifiedCampaignId) =>
        GetBattle(location, specifiedCampaignId)?.State.Stars >= StarsToRaid;
    /// <summary>
    /// Without an event there is no lightning price to read, and the ordinary price of 1 applies.
    /// </summary>
    public int GetRaidingTicketCost(bool isLightningRaid) => isLightningRaid && Module is { } module ? module.lightningRaidCost : TicketsPerRaid;
    public bool HasTicketsToRaidBattle(CampaignEventBattleLocation location, bool isLightningRaid) =>
        _resourceProgression.HasResourceAmount(ResourceType.raidTicket, GetRaidingTicketCost(isLightningRaid));
    public bool HasStaminaToPlayBattle(CampaignEventBattleLocation location, string? specifiedCampaignId) =>
        GetBattle(location, specifiedCampaignId) is { } battle && _staminaProgression.CanSpend(battle.Config.StaminaCost);

    /// <summary>
    /// Gives the attempts of a battle in the selected campaign, made on the first call and cached
    /// after that. Null means that no campaign is selected or the battle is not configured.
    /// </summary>
    public ICampaignTokenProgression? GetCampaignTokenProgression(CampaignEventBattleLocation location)
    {
        if (GetSelectedCampaign() is not { } campaign) return null;
        if (_tokenProgressions.TryGetValue(location, out ICampaignTokenProgression? tokens)) return tokens;
        if (FindBattleConfig(campaign, location) is not { } config) return null;
        // A battle that was never started has no state to keep attempts in, so they live in a
        // loose object. EnsureBattleState drops the cached entry when it creates the state, and
        // the next call here binds to the saved object.
        DailyAttemptsDto saved = campaign.GetBattleState(location) is { } state ? state.tokens ??= new() : new();
        return _tokenProgressions[location] = new CampaignTokenProgression(new SavedAttempts(config, saved), _userProgressionSave, GetEnd);

        // Looked up at each call, so a changed event is noticed. Raids on an unlocked battle may
        // go on while the event is still visible; everything else ends with the active time slot.
        DateTime? GetEnd(bool forRaids) => GetLiveEvent() is not { } liveEvent ? null
            : forRaids && IsRaidingUnlocked(location, null) ? liveEvent.visibleUntil ?? liveEvent.activeTimeSlot.end : liveEvent.activeTimeSlot.end;
    }

    // Rewards

    public List<PossibleReward> PossibleRewardsLeftForLocation(CampaignEventBattleLocation location, string? specifiedCampaignId)
    {
        // Nothing is listed when the campaign or the battle cannot be found.
        if (FindCampaign(specifiedCampaignId) is not { } campaign || GetBattle(location, specifiedCampaignId) is not { } battle) return [];
        List<Loot> loots = [];
        battle.Config.Loot.AddBaseLoot(loots);
        // Only what is still to be won is added: star rewards start from the stars already
        // reached, medal rewards from the current medal.
        battle.Config.Loot.AddPossibleStarRewardsLeft(loots, battle.State.Stars);
        battle.Config.MasteryLoot.AddPossibleMasteryRewardsLeft(loots, CampaignEventExtensions.GetMasteryLevelFromCampaignEventMedal(battle.State.Medal));
        AddChanceReward(campaign, battle.Config, loots);
        CampaignEventAdditionalLootSourceData points = new(GetPointsConfig(battle));
        // Reckoned as loot of a live event, then labelled with the loot's own source, so that a
        // medal reward can still be told from base loot.
        List<PossibleReward> rewards = loots.ConvertAll(
            loot => _lootProgression.CalculatePossibleReward(loot.Table, LootSource.LiveEvent, points, null) with { Source = loot.Source });
        if (_heroReleaseEventProgression.GetActiveLiveEventComponent(out HeroReleaseEventModuleData? release)
            && GetBattleInfo(location, specifiedCampaignId, null) is { } info)
        {
            (int min, int max) = release.scorePointConfig.GetCampaignScoreRange(
                _unitProgression, battle.Config.StaminaCost, GetMaxStaminaCost(campaign), info.EnemyPower);
            // No score is fixed yet, so the reward shows a range; a minimum of 10 and a maximum of
            // 20 end the table text with ":10-20".
            HeroReleaseEventAdditionalLootSourceData score = new()
            {
                DataComponent = release, GameMode = GameMode.CampaignEvent, FactionId = _heroReleaseEventProgression.GetFactionId(), MaxScorePoints = max,
                MinScorePoints = min, PowerScorePoints = release.scorePointConfig.GetPowerScore(_unitProgression, info.EnemyPower),
            };
            rewards.Add(_lootProgression.CalculatePossibleReward($"{ResourceType.scorePoints.ToConfigString()}:{min}-{max}", LootSource.LiveEvent, score, null));
        }
        return rewards;
    }

    public PossibleReward? GetChanceRewardForLocation(CampaignEventBattleLocation location, string? specifiedCampaignId)
    {
        if (FindCampaign(specifiedCampaignId) is not { } campaign || GetBattle(location, specifiedCampaignId) is not { } battle) return null;
        List<Loot> loots = [];
        AddChanceReward(campaign, battle.Config, loots);
        // The pattern asks for exactly one entry, so a battle without a chance reward gives null.
        return loots is [var chance] ? _lootProgression.CalculatePossibleReward(chance.Table, LootSource.Chest, null, null) with { Source = LootSource.Chance } : null;
    }

    /// <summary>Adds the reward that comes by chance. Each battle counts its own rolls without a hit.</summary>
    private static void AddChanceReward(SelectedCampaignEventDataDto campaign, CampaignEventBattleConfigData battle, List<Loot> loots) => battle.Loot.AddChanceReward(
        loots, $"{CampaignType.Event}_{campaign.GetBattlesCampaignId(battle.Location.DifficultyMode)}_{battle.Location.NodeIndex}", _ => true);

    /// <summary>
    /// Looks at both difficulties, so the range of scores is the same scale for the whole campaign.
    /// With no battles at all the default gives 0, where Max alone would throw.
    /// </summary>
    private int GetMaxStaminaCost(SelectedCampaignEventDataDto campaign) =>
        new[] { CampaignEventDifficultyMode.Standard, CampaignEventDifficultyMode.Extremis }
            .SelectMany(mode => FindConfig(campaign, mode)?.battles ?? []).Select(battle => battle.staminaCost).DefaultIfEmpty().Max();

    // Points and their bonus

    public void AddEventPoints(int points) => throw new NotImplementedException("Only battles and raids give points to a campaign event.");

    /// <summary>
    /// Never null: an entry that is not configured, like a missing event, gives an entry of zeros.
    /// Only the missing event is logged.
    /// </summary>
    public CampaignEventsProgressPointsConfigEntryDto GetPointsConfig(CampaignEventBattleData battle)
    {
        if (Module is { } module) return module.progressPoints.GetPointsConfigEntry(battle.Config.Location.DifficultyMode, IsChallenge(battle)) ?? new();
        _logger.LogError("Failed getting campaign event live event when trying to return points config for {0}", battle);
        return new();
    }

    private static bool IsChallenge(CampaignEventBattleData battle) => battle.Config.CampaignBattleType == CampaignBattleType.challenge;

    public int GetNumBonusPayouts() => Module?.ecBonusPayouts ?? 0;
    public bool IsBonusPayoutsActive() => Module?.ecBonus?.IsActive(_timeSource) == true;
    /// <summary>
    /// The bonus applies to a reward type and an id; for points, the id is that of the event's
    /// configuration.
    /// </summary>
    public int GetPointsBonusAmount() => GetBonusAmount(RewardType.TieredRewardPoints, GetLiveEvent()?.liveEventConfigId.GetStringValue());
    public int GetRewardBonusAmount(Reward reward) => GetBonusAmount(reward.Type, reward.Id);

    /// <summary>
    /// Gives 0 when there is no bonus, when it does not apply to this reward at the moment, or when
    /// it has no amount.
    /// </summary>
    private int GetBonusAmount(RewardType type, string? id) =>
        Module?.ecBonus is { } bonus && bonus.CurrentlyAppliesTo(type, id, _timeSource) ? bonus.amount ?? 0 : 0;

    /// <summary>
    /// Counts a payout without changing the reward itself.
    /// </summary>
    public void OnPreRewardApplied(Reward reward)
    {
        if (!GetVisibleLiveEvent(out LiveEventProgressionData? liveEvent, out CampaignEventModuleData? module)) return;
        // Rewards of other events and rewards outside the bonus time are not counted.
        if (!reward.IsTieredReward(liveEvent.liveEventConfigId.GetStringValue()) || module.ecBonus?.IsActive(_timeSource) != true) return;
        module.ecBonusPayouts++;
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    // Offers

    public OfferConfigId? GetUnlockOffer() => FindConfig(GetSelectedCampaign(), CampaignEventDifficultyMode.Standard)?.unlockOffer;
    /// <summary>
    /// The offer comes from the Standard configuration; without one no product is looked up.
    /// </summary>
    public OfferProduct? GetUnlockOfferProduct() => GetUnlockOffer() is { } offer ? _productProgression.GetOfferProductByConfigId(offer) : null;
    /// <summary>
    /// The pass offer sits in the chosen campaign's data, so it is null until a campaign is
    /// selected.
    /// </summary>
    public OfferConfigId? GetPassOfferId() => GetSelectedCampaign()?.passOfferId;
    public string? TieredRewardTheme() => Module?.GetTheme();
}
