/*
 * Turns rewards into changes of the player's progression and remembers them until FlushRewards
 * hands them over for the server. The methods that process tables or lists send each reward
 * through ConvertAndApply, which swaps heroes the player already has for resources, and then
 * compute loot bonuses from the rewards collected so far. ApplyReward is the common last step: it
 * queues the reward, lets Apply pick the progression object by reward type, informs the quests and
 * saves. The progression fields are set by Initialize, which has to run first, while UpdateConfig
 * can replace the configuration later.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Gives rewards to the player. All rewards go through this class.</summary>
public sealed partial class LootProgression(
    ILootProgressionData lootProgressionData, ILootCalculator lootCalculator, MetaServices services, IQuestProgression questProgression,
    INewPlayerBoostProgression newPlayerBoostProgression, Dictionary<UnitRarity, Dictionary<string, int>>? unitsHeroConversion,
    Dictionary<UnitRarity, Dictionary<string, int>>? unitsHeroConversionMoW, LootConfigDto? lootConfig, int lightningVictoryBonus,
    ITieredRewardLiveEventModulesHandler tieredRewardLiveEventModulesHandler) : ILootProgression
{
    private const string FreeAdRefresh = "stamina.staminaAdRefresh.freeAdViewRefresh";

    public static readonly IReadOnlySet<LootSource> LootSourcesToApplyLightningVictoryTo = new HashSet<LootSource> { LootSource.Base };
    public static readonly IReadOnlySet<LootSource> LootSourcesToApplyTraitBasedMultiplierTo = new HashSet<LootSource>
    {
        LootSource.Base, LootSource.Star1, LootSource.Star2, LootSource.Star3, LootSource.Chance, LootSource.Lost, LootSource.BossDamage, LootSource.UnitLoot,
    };
    /// <summary>
    /// Contains the sources of the two other bonuses. GetLootBonuses puts event bonuses last and
    /// each extra reward joins the list before the next bonus is computed, so an event bonus can
    /// also count the extra gold of a lightning victory or a trait multiplier.
    /// </summary>
    public static readonly IReadOnlySet<LootSource> LootSourcesToApplyGameModeExtraRewardLiveEventTo =
        new HashSet<LootSource>([.. LootSourcesToApplyTraitBasedMultiplierTo, LootSource.LightningVictory, LootSource.LootMultiplier]);

    /// <summary>
    /// Holds the very objects that were applied, in that order, so a change to a reward after
    /// ApplyReward still shows here until the list is flushed.
    /// </summary>
    private readonly List<Reward> _rewardsNotSentToServer = [];
    /// <summary>
    /// UpdateConfig replaces these fields but not the constructor parameters with similar names.
    /// Code that reads the parameters would go on using the first configuration.
    /// </summary>
    private Dictionary<UnitRarity, Dictionary<string, int>>? _heroConversion = unitsHeroConversion, _heroConversionMoW = unitsHeroConversionMoW;
    private LootConfigDto? _lootConfig = lootConfig;
    private int _lightningVictoryBonus = lightningVictoryBonus;
    /// <summary>
    /// This and the other progression fields hold null until Initialize has run, although their
    /// types say otherwise, so a reward that needs one of them would fail before that. The two
    /// calculator lists start empty instead and then add no bonus.
    /// </summary>
    private IResourceProgression _resourceProgression = null!;
    private IUpgradeProgression _upgradeProgression = null!;
    private IConsumableProgression _consumableProgression = null!;
    private IItemProgression _itemProgression = null!;
    private ICampaignProgressions _campaignProgressions = null!;
    private IPlayerProgression _playerProgression = null!;
    private IStaminaRewardHandler _staminaRewardHandler = null!;
    private IUnitProgression _unitProgression = null!;
    private ILiveEventsProgression _liveEventsProgression = null!;
    private IProductProgression _productProgression = null!;
    private IWavesProgression _wavesProgression = null!;
    private List<IResourceBonusCalculator> _resourceBonusCalculators = [];
    private List<IRewardBonusCalculator> _rewardBonusCalculators = [];
    private IBattlePassProgression _battlePassProgression = null!;
    private ILiveEventsStaminaProgression _liveEventsStaminaProgression = null!;
    private ISeasonalEventProgression _seasonalEventProgression = null!;
    private ILiveEventsSurvivalModuleProgression _liveEventsSurvivalModuleProgression = null!;
    private IInboxProgression _inboxProgression = null!;

    /// <summary>Sets the parts of the player's state that are made later. Called before any reward is given.</summary>
    public void Initialize(
        IPlayerFeatures player, IStaminaRewardHandler staminaRewardHandler, List<IResourceBonusCalculator> resourceBonusCalculators,
        List<IRewardBonusCalculator> rewardBonusCalculators)
    {
        (_resourceProgression, _upgradeProgression, _consumableProgression) =
            (player.resourceProgression, player.UpgradeProgression, player.consumablesProgression);
        (_itemProgression, _campaignProgressions, _playerProgression) = (player.itemProgression, player.campaignProgressions, player.playerProgression);
        (_staminaRewardHandler, _unitProgression, _liveEventsProgression) = (staminaRewardHandler, player.UnitProgression, player.LiveEventsProgression);
        (_productProgression, _wavesProgression, _battlePassProgression) = (player.productsProgression, player.WavesProgression, player.BattlePassProgression);
        (_resourceBonusCalculators, _rewardBonusCalculators) = (resourceBonusCalculators, rewardBonusCalculators);
        (_liveEventsStaminaProgression, _seasonalEventProgression) = (player.LiveEventsStaminaProgression, player.SeasonalEventProgression);
        (_liveEventsSurvivalModuleProgression, _inboxProgression) = (player.LiveEventsSurvivalModuleProgression, player.InboxProgression);
    }

    public void UpdateConfig(
        Dictionary<UnitRarity, Dictionary<string, int>>? heroConversion, Dictionary<UnitRarity, Dictionary<string, int>>? heroConversionMoW, LootConfigDto? lootConfig,
        int lightningVictoryBonus) =>
        (_heroConversion, _heroConversionMoW, _lootConfig, _lightningVictoryBonus) = (heroConversion, heroConversionMoW, lootConfig, lightningVictoryBonus);

    public List<Reward> FlushRewards()
    {
        // The copy has to be made before clearing, or the caller would get an empty list. Each
        // queued reward is handed out once; a second call without new rewards returns nothing, so
        // from here on the caller is the one who has to pass them on.
        List<Reward> rewards = [.. _rewardsNotSentToServer];
        _rewardsNotSentToServer.Clear();
        return rewards;
    }

    // Giving rewards

    public RewardResult ApplyReward(Reward reward, bool applyBonuses, LootSource lootSource)
    {
        Breadcrumb("Apply reward {0}:{1}:{2}", reward.Type, reward.Id, reward.Amount);
        _rewardsNotSentToServer.Add(reward);
        int amount = reward.Amount;
        if (applyBonuses)
        {
            foreach (IRewardBonusCalculator calculator in _rewardBonusCalculators) calculator.OnPreRewardApplied(reward);
            ApplyRewardBonusAmount(reward);
        }
        ItemInventoryId? itemId = Apply(reward, applyBonuses, lootSource, ref amount);
        // Quests get the amount that Apply ended with, not the one in the reward. They are told,
        // and the state is saved, even when Apply could only log a problem.
        services.Quests.RewardApplied(reward, amount);
        Save();
        return itemId == null ? RewardResult.ForAnyReward(reward.Type) : RewardResult.ForItem(itemId);
    }

    /// <param name="amount">The amount that is given. It grows by bonuses that the reward itself does not contain.</param>
    private ItemInventoryId? Apply(Reward reward, bool applyBonuses, LootSource lootSource, ref int amount)
    {
        string id = reward.Id ?? "";
        // The order of the cases matters where guards are used: a resource with a category is
        // taken by the first case, and only one without reaches the second, which logs an error
        // and gives nothing. Types or ids without a matching case end in the default and are
        // logged as a warning.
        switch (reward.Type)
        {
            case RewardType.Resource when reward.ResourceCategory is { } category:
                if (applyBonuses)
                {
                    ResourceType? type = NamingConventions_Resources.GetResourceType(id);
                    if (type != null) _resourceBonusCalculators.ForEach(calculator => calculator.OnPreResourceApplied(type.Value));
                    amount += type != null ? GetResourceBonusAmount(type.Value, null, lootSource) : GetResourceBonusAmount(ResourceType.unknown, id, lootSource);
                }
                // For a purchase the cap is ignored, so the bought amount is not cut off; other
                // sources keep to it.
                _resourceProgression.AddResourceLocally(category, id, amount, ignoreResourceCap: lootSource == LootSource.Purchase);
                break;
            case RewardType.Resource:
                services.Logger.LogError(
                    LogTopic.Loot, "[LootProgression] Reward {0} ({1} x{2}) is a resource but doesn't have the resource category set. You used the wrong ctor.", reward.Type, id, amount);
                break;
            case RewardType.Upgrade: _upgradeProgression.AddUpgradeLocally(id, amount); break;
            case RewardType.Item:
                AItemId? created = null;
                // Each unit of the amount becomes an item of its own, but only the last id that
                // was created is returned. For amount 3 three items are made and the caller learns
                // of the third; a failed creation keeps the id before it, and amount zero gives
                // null.
                for (int i = 0; i < amount; i++) created = _itemProgression.CreateAndGetInventoryItem(new(id))?.ItemId ?? created;
                return created as ItemInventoryId;
            case RewardType.XpBook: _consumableProgression.AddXpBookLocally(id, amount); break;
            case RewardType.DropTable:
                // Other tables are drawn before they come here.
                if (GetDropTableType(id) == DropTableType.Draft) CreatePendingDraft(id, reward.Amount);
                break;
            case RewardType.Stamina: _staminaRewardHandler.ApplyStaminaReward(reward); break;
            case RewardType.Hero:
                // The hero is not unlocked here but noted as a pending unlock, once: the amount is
                // ignored, and a hero who is owned or already pending changes nothing. Turning
                // such heroes into resources has to happen before, in
                // ConvertHeroUnlockIfNecessary.
                if (!_unitProgression.HasUnitUnlocked(id) && !_resourceProgression.HasResourceAmount(ResourceCategory.PendingHeroUnlocks, id, 1))
                {
                    _resourceProgression.AddResourceLocally(ResourceCategory.PendingHeroUnlocks, id, 1);
                }
                break;
            case RewardType.Xp:
                amount += GetXpBonusAmount(id, lootSource);
                ApplyXp(reward, amount, lootSource);
                break;
            case RewardType.BattlePassPremium or RewardType.BattlePassPremiumStarter: ForLiveEvent(_battlePassProgression.UnlockPremiumLocally, PassOfNow()); break;
            case RewardType.BattlePassExtraPremium: ForLiveEvent(_battlePassProgression.UnlockExtraPremiumLocally, PassOfNow()); break;
            case RewardType.LiveEventFeature when id == FreeAdRefresh: ForLiveEvent(_liveEventsStaminaProgression.UnlockFreeAdViewRefreshLocally); break;
            case RewardType.Avatar: _playerProgression.UnlockPlayerAvatarLocally(id); break;
            case RewardType.AvatarFrame: _playerProgression.UnlockPlayerAvatarFrameLocally(id); break;
            case RewardType.PlayerProfileTheme: _playerProgression.UnlockPlayerProfileThemeLocally(id); break;
            case RewardType.PlayerProfileOrnament: _playerProgression.UnlockPlayerProfileOrnamentLocally(id); break;
            case RewardType.Quest: questProgression.AddQuest(new(id), null, null, null, questLocked: false, addLocalOnly: true); break;
            case RewardType.SeasonalPremium: _seasonalEventProgression.UnlockPremiumLocally(); break;
            case RewardType.SurvivalBoost: _liveEventsSurvivalModuleProgression.ApplyBoost(reward); break;
            case RewardType.TieredRewardPoints: tieredRewardLiveEventModulesHandler.ApplyReward(reward); break;
            // The bonus is looked up again at this moment. If no event can take it any more,
            // nothing is switched on and nothing is logged; WouldGiveNothing makes the same lookup
            // in advance.
            case RewardType.Unknown when id?.EndsWith(LootCalculator.EVENT_BONUS, StringComparison.Ordinal) == true: FindMissingBonus(id)?.Invoke(amount); break;
            default: WarnOfUnknown(reward); break;
        }
        return null;

        // The event named in the reward wins over the fallback. With neither, the problem is
        // logged and nothing is unlocked; the free ad refresh passes no fallback, so its reward
        // must name the event.
        void ForLiveEvent(Action<LiveEventId> unlock, LiveEventId? otherwise = null)
        {
            if ((reward.LiveEventId ?? otherwise) is { } liveEventId) unlock(liveEventId);
            else services.Logger.Log("Missing necessary live event ID in reward", LogTopic.Loot, LogLevel.Error, StackDict.New("RewardType", reward.Type, "Id", id));
        }
    }

    /// <summary>The running battle pass. A product of the shop names no event, so buying a pass means this one.</summary>
    private LiveEventId? PassOfNow() => _battlePassProgression.GetModelOfCurrentlyVisibleEvent()?.GetLiveEventId();

    /// <summary>
    /// Tells in advance, without giving anything, whether Apply would have no effect. Only the
    /// listed types are checked; for the others, heroes included, false just means that nothing was
    /// looked up.
    /// </summary>
    public bool WouldGiveNothing(Reward reward, LiveEventId? liveEventId = null)
    {
        var (id, player) = (reward.Id ?? "", _playerProgression);
        switch (reward.Type)
        {
            case RewardType.BattlePassPremium or RewardType.BattlePassPremiumStarter or RewardType.BattlePassExtraPremium:
                // A pass that is over can't be bought any more, even if it can still be seen.
                if ((reward.LiveEventId ?? liveEventId ?? PassOfNow()) is not { } pass || _battlePassProgression.GetTimeLeft(pass) <= TimeSpan.Zero) return true;
                // Having the pass already and an event without such a track both mean that nothing
                // would be gained. The starter version is checked like the normal premium pass,
                // because Apply unlocks the same thing for both.
                return reward.Type == RewardType.BattlePassExtraPremium
                    ? _battlePassProgression.HasUnlockedExtraPremium(pass) || _battlePassProgression.GetExtraPremiumTieredProgressLiveEventProgressionDataComponent(pass) == null
                    : _battlePassProgression.HasUnlockedPremium(pass) || _battlePassProgression.GetPremiumTieredProgressLiveEventProgressionDataComponent(pass) == null;
            case RewardType.Avatar: return player.IsAvatarUnlocked(id) == AvatarUnlockType.Unlocked;
            case RewardType.AvatarFrame: return player.IsFrameUnlocked(id);
            case RewardType.PlayerProfileTheme: return player.IsPlayerProfileAssetUnlocked(PlayerProfileAssetType.Theme, id);
            case RewardType.PlayerProfileOrnament: return player.IsPlayerProfileAssetUnlocked(PlayerProfileAssetType.Ornament, id);
            // A table gives nothing when none of its possible rewards is left for this player, so
            // it is judged by the player's current state and no draw is made.
            case RewardType.DropTable: return LootCalculator.FindRewardsFromTables(id, _lootConfig?.dropTables, GetPlayerState()).Count == 0;
            // A server may send kinds of rewards that this version does not know.
            case RewardType.Unknown: return FindMissingBonus(id) == null;
            default: return false;
        }
    }

    /// <summary>Finds a bonus that the player can switch on for an event. It also applies to payouts that the event has already made, so that waiting is no mistake.</summary>
    /// <returns>Switches the bonus on; null when there is no such event or it already pays at least as much.</returns>
    private Action<int>? FindMissingBonus(string id)
    {
        // The action is only built here and runs when Apply invokes it with the amount, so
        // WouldGiveNothing can test for null without switching anything on. An id without a case
        // gives null too.
        switch (id)
        {
            case HeroReleaseEventProgression.EC_BONUS_REWARD_ID:
                if (EventCurrencyBonusDto.FindWeekWithoutBonus(_liveEventsProgression, services.Time) is not var (release, week, weekly)) return null;
                return amount =>
                {
                    // Payouts already made are topped up in one go: with 3 payouts and an amount
                    // of 20 the player gets 60 at once. Later payouts are left to the bonus
                    // activated next.
                    _resourceProgression.AddResourceLocally(ResourceType.hreCurrency, weekly.details.ecBonusPayouts * amount);
                    EventCurrencyBonusDto.ActivateCurrencyBonusLocally(weekly, release, week, amount);
                    // Has to follow the activation, because it reads the bonus from
                    // weekly.details, which would otherwise still be in the state from before.
                    AddToUnclaimedLetters(weekly.details.ecBonus);
                };
            case LegendaryEventProgression.EC_BONUS_REWARD_ID:
                return FindMissingBonus<LegendaryHeroEventDataModule>(module => module.ecBonus, (_, module, bonus, amount) =>
                {
                    _resourceProgression.AddResourceLocally(ResourceType.legendaryEventCurrency, module.ecBonusPayouts * amount);
                    bonus.resourceId = ResourceType.legendaryEventCurrency.ToString();
                    module.ecBonus = bonus;
                });
            case SeasonalEventProgression.SEASONAL_EC_BONUS_REWARD_ID:
                return FindMissingBonus<SeasonalEventModuleData>(module => module.ecBonus, (_, module, bonus, amount) =>
                {
                    _resourceProgression.AddResourceLocally(module.resourceId, module.ecBonusPayouts * amount);
                    bonus.resourceId = module.resourceId.ToString();
                    _seasonalEventProgression.SwitchOnCurrencyBonusLocally(bonus);
                });
            case CampaignEventProgression.EC_BONUS_REWARD_ID:
                return FindMissingBonus<CampaignEventModuleData>(module => module.ecBonus, (liveEvent, module, bonus, amount) =>
                {
                    // This event counts progress points instead of a resource, so the top-up is
                    // added as progress and the bonus is stored as reward points of the event.
                    module.AddCurrentProgress(module.ecBonusPayouts * amount, null);
                    (bonus.rewardType, bonus.resourceId) = (RewardType.TieredRewardPoints, liveEvent.liveEventConfigId.GetStringValue());
                    module.ecBonus = bonus;
                });
            default: return null;
        }
    }

    /// <summary>Unclaimed letters contain fixed amounts, so the bonus is added to those, once.</summary>
    private void AddToUnclaimedLetters(LiveEventECBonusDto? bonus)
    {
        if (EventCurrencyTimeSlot.GetActiveTimeSlot(bonus?.validFrom, bonus?.validUntil) is not { } time) return;
        foreach (HreDailyRewardInboxItem letter in _inboxProgression.GetInboxItems().OfType<HreDailyRewardInboxItem>())
        {
            // Only an unclaimed letter from within the bonus time with exactly one entry for the
            // currency is changed. The line added below is a second entry of that currency, so a
            // letter that has its bonus no longer matches and can't get it twice.
            if (letter.claimed || !time.InSlot(letter.GetDateTime()) || letter.rewards?.FindAll(reward => reward.id == bonus!.resourceId) is not [var payout]) continue;
            letter.rewards.Add(new() { type = payout.type, resourceCategory = payout.resourceCategory, id = payout.id, amount = bonus!.amount ?? 0 });
        }
    }

    /// <summary>Finds a bonus for events where it lasts until the end. Many events have a bonus of their own in the last days, which must not get smaller.</summary>
    private Action<int>? FindMissingBonus<T>(Func<T, LiveEventECBonusDto?> getOwn, Action<LiveEventProgressionData, T, LiveEventECBonusDto, int> switchOn) where T : LiveEventProgressionDataModule
    {
        // Only the first active event with such a module is looked at, and its slot must have both
        // a start and an end, as the bonus is written to last over exactly that span.
        if (_liveEventsProgression.GetAllCurrentlyActiveLiveEventsWithModuleOfType<T>() is not [{ activeTimeSlot: { start: { } start, end: { } end } } liveEvent, ..]) return null;
        if (liveEvent.GetComponent<T>() is not { } module || getOwn(module)?.IsActive(services.Time) == true) return null;
        // The bonus takes the larger amount, while switchOn also gets the plain amount for the
        // top-up. With an own bonus of 25 that is not active yet and a reward of 20, the new bonus
        // pays 25 but past payouts are topped up with 20 each. The comparison is made when the
        // action runs.
        return amount => switchOn(
            liveEvent, module, new() { amount = Math.Max(amount, getOwn(module)?.amount ?? 0), validFrom = EventCurrencyTimeSlot.ToText(start), validUntil = EventCurrencyTimeSlot.ToText(end) }, amount);
    }

    private void ApplyXp(Reward reward, int amount, LootSource lootSource)
    {
        switch (reward.Id)
        {
            case Reward.WavesXpId: _wavesProgression.AddXpLocally(amount); break;
            case Reward.BattlePassXpId when lootSource == LootSource.Quest: _battlePassProgression.AddScorePointsForQuest(amount); break;
            case Reward.BattlePassXpId: _battlePassProgression.AddScorePointsForPurchase(amount); break;
            case Reward.SeasonalEventXpId: _seasonalEventProgression.AddEventPoints(amount); break;
            case Reward.QuestXpId: break;
            default: WarnOfUnknown(reward); break;
        }
    }

    private void WarnOfUnknown(Reward reward) =>
        services.Logger.Log("Don't know how to apply reward type", LogTopic.Loot, LogLevel.Warning, StackDict.New("RewardType", reward.Type));

    /// <summary>Turns a hero whom the player has, or is about to get, into a resource for that hero.</summary>
    private Reward ConvertHeroUnlockIfNecessary(Reward reward, bool forceConvert = false)
    {
        // The result is a copy or a new reward, not the object passed in, so bonuses added later
        // do not change the caller's reward.
        if (!reward.IsHeroReward() || reward.Id is not { } unitId) return reward.CreateCopy();
        // Pending heroes count as owned; otherwise two rewards for the same hero, applied one
        // after the other, would both stay heroes and the second would give nothing. forceConvert
        // skips the check for DivideRewards, where the first one has not been applied.
        if (!forceConvert && !_unitProgression.HasUnitUnlocked(unitId) && !_unitProgression.IsPendingUnlock(unitId, ResourceCategory.PendingHeroUnlocks)) return reward.CreateCopy();
        Breadcrumb("Convert hero unlock: {0}", unitId);
        UnitRarity rarity = _unitProgression.GetBaseRarity(unitId);
        Dictionary<string, int>? conversion = (_unitProgression.IsMachineOfWar(unitId) ? _heroConversionMoW : _heroConversion)?.GetValueOrDefault(rarity);
        if (conversion is not { Count: > 0 })
        {
            services.Logger.LogError(LogTopic.Loot, "[LootProgression] Got a reward for already unlocked unit {0} but no conversion for rarity {1} exists.", unitId, rarity);
            return reward.CreateCopy();
        }
        // Only the first entry of the table is used, and its name picks just the category; the
        // resource is stored under the unit's id. With an entry of 50 the player gets 50 for this
        // unit, whatever amount the hero reward had.
        var (name, amount) = conversion.First();
        if (NamingConventions_Resources.GetResourceCategory(name) is { } category)
        {
            services.Logger.Log(LogLevel.Info, LogTopic.Loot, "  Converted reward into {0} laurels as the player has the unit already.", amount);
            return Reward.ForResource(category, unitId, amount);
        }
        services.Logger.Log(LogLevel.Info, LogTopic.Loot, "[LootProgression] Conversion resource {0} is not a valid resource", name);
        return reward.CreateCopy();
    }

    // Drawing and giving rewards

    public LootResult ProcessRewardsLocally(
        IRandomGenerator random, List<Loot> loots, ICollection<LootBonus>? lootBonusesToApply, IBreadcrumbLogger? breadcrumbLogger, LootSource lootSource,
        LiveEventId? liveEventId) =>
        ProcessRewardsLocallyDetailed(random, loots, lootBonusesToApply, breadcrumbLogger, lootSource, liveEventId).ResultAfterHeroUnlockConversion;

    public DetailedLootResult ProcessRewardsLocallyDetailed(
        IRandomGenerator random, List<Loot> loots, ICollection<LootBonus>? lootBonusesToApply, IBreadcrumbLogger? breadcrumbLogger, LootSource lootSource,
        LiveEventId? liveEventId)
    {
        Breadcrumb("Process rewards");
        DetailedLootResult result = new();
        // Both names point into the result, so adding to them fills it. The first list shows what
        // was drawn, the second what the player got, entry by entry in the same order.
        List<LootReward> before = result.ResultBeforeHeroUnlockConversion.Rewards, after = result.ResultAfterHeroUnlockConversion.Rewards;
        PlayerStateInfo? player = null;
        foreach (Loot loot in loots)
        {
            foreach (Reward rolled in GenerateRewardsFromDroptable(loot.Table, random, ref player, breadcrumbLogger, liveEventId) ?? [])
            {
                LootReward given = ConvertAndApply(rolled, applyBonuses: true, lootSource, loot.Source);
                // The drawn reward is untouched because the conversion worked on a copy, so this
                // entry keeps the amount from before the bonuses, together with the item id of the
                // one that was given.
                before.Add(given with { Reward = rolled, Source = loot.Source });
                after.Add(given);
            }
        }
        foreach (LootBonus bonus in lootBonusesToApply ?? [])
        {
            if (CalculateAndApplyLootMultiplierReward(before, bonus) is not { } extra) continue;
            before.Add(extra);
            after.Add(extra);
        }
        if (after.Count > 0) Save();
        return result;
    }

    public LootResult ProcessRewardsLocally(List<Reward>? rewards, LootSource lootSource, ICollection<LootBonus>? lootBonusesToApply, bool applyBonuses)
    {
        Breadcrumb("Process rewards");
        LootResult result = new();
        // Bonus calculators are told Chest as the source here, while lootSource only ends up in
        // the result, unless a conversion replaces it there.
        foreach (Reward reward in rewards ?? []) result.Rewards.Add(ConvertAndApply(reward, applyBonuses, LootSource.Chest, lootSource));
        foreach (LootBonus bonus in lootBonusesToApply ?? [])
        {
            if (CalculateAndApplyLootMultiplierReward(result.Rewards, bonus) is { } extra) result.Rewards.Add(extra);
        }
        if (result.Rewards.Count > 0) Save();
        return result;
    }

    public LootResult ProcessRewardLocally(Reward reward, LootSource lootSource)
    {
        Breadcrumb("Process reward: {0}, source: {1}", reward.Id, lootSource);
        ApplyReward(reward, applyBonuses: true, LootSource.Chest);
        return new() { Rewards = [new() { Reward = reward, Source = lootSource }] };
    }

    public LootResult ProcessBattleRewardsLocally(
        GameMode gameMode, IRandomGenerator random, List<Loot> loots, bool hasLightningVictory, int traitBasedLootMultiplier, LootSource lootSource,
        LiveEventId? liveEventId) =>
        ProcessRewardsLocally(random, loots, GetLootBonuses(gameMode, hasLightningVictory, traitBasedLootMultiplier), null, lootSource, liveEventId);

    public LootResult ProcessBattleRewardsLocally(
        GameMode gameMode, List<Reward> rewards, LootSource lootSource, bool hasLightningVictory, int traitBasedLootMultiplier) =>
        ProcessRewardsLocally(rewards, lootSource, GetLootBonuses(gameMode, hasLightningVictory, traitBasedLootMultiplier), applyBonuses: true);

    public DetailedRewardResult DivideRewards(List<Reward> rewards)
    {
        DetailedRewardResult result = new();
        HashSet<string> unlocked = [];
        Dictionary<string, int> shards = [];
        foreach (Reward reward in rewards)
        {
            string id = reward.Id ?? "";
            services.Logger.Log(LogLevel.Info, LogTopic.Loot, "DivideRewards: Reward: {0} ({1} x{2})", reward.Type, id, reward.Amount);
            result.ResultBeforeHeroUnlockConversion.Add(reward);
            // Works out the conversions as if the rewards were given one after the other, while
            // nothing is applied. For two rewards of the same new hero the first stays and the
            // second is forced into a resource, which the player's state alone could not tell.
            result.ResultAfterHeroUnlockConversion.Add(reward.IsHeroReward() ? ConvertHeroUnlockIfNecessary(reward, forceConvert: unlocked.Contains(id)) : reward);
            if (reward.IsHeroReward()) unlocked.Add(id);
            else if (reward.IsResourceReward(ResourceCategory.Shards) && !unlocked.Contains(id))
            {
                shards[id] = shards.GetValueOrDefault(id) + reward.Amount;
                // Shards can unlock a hero too. They are added up over the list, so with 30 and
                // then 50 the second check is made with 80; once that is enough, a later reward of
                // this hero is converted.
                if (_unitProgression.IsPendingUnlock(id, ResourceCategory.Shards, new(ResourceCategory.Shards, id, shards[id]))) unlocked.Add(id);
            }
        }
        return result;
    }

    private LootReward ConvertAndApply(Reward reward, bool applyBonuses, LootSource appliedSource, LootSource shownSource)
    {
        services.Logger.Log(LogLevel.Info, LogTopic.Loot, "  Reward: {0} ({1} x{2})", reward.Type, reward.Id, reward.Amount);
        Reward converted = ConvertHeroUnlockIfNecessary(reward);
        // Compared before applying, since ApplyReward can raise the amount of the converted
        // reward, and an unchanged reward could then pass for a conversion.
        bool isSame = converted.IsSameOrEquivalentTo(reward);
        RewardResult result = ApplyReward(converted, applyBonuses, appliedSource);
        return new() { Reward = converted, ItemId = result.ItemId, Source = isSame ? shownSource : LootSource.HeroUnlockConversion };
    }

    // Bonuses

    public LootResult AddResourceBonusAmount(LootResult lootResult, LootSource lootSource)
    {
        // Changes the rewards in place and returns the same result, so calling it twice adds the
        // bonus twice. A null result is handed back as null.
        foreach (Reward reward in lootResult?.Rewards?.Select(loot => loot.Reward).OfType<Reward>() ?? [])
        {
            if (reward.Type == RewardType.Xp) reward.Amount += GetXpBonusAmount(reward.Id ?? "", lootSource);
            else if (reward.Type == RewardType.Resource && NamingConventions_Resources.GetResourceType(reward.Id) is { } type) reward.Amount += GetResourceBonusAmount(type, null, lootSource);
            else reward.Amount += GetResourceBonusAmount(ResourceType.unknown, reward.Id, lootSource);
        }
        return lootResult!;
    }

    public LootResult AddRewardBonusAmount(LootResult lootResult, LootSource lootSource)
    {
        foreach (LootReward loot in lootResult?.Rewards ?? []) ApplyRewardBonusAmount(loot.Reward!);
        return lootResult!;
    }

    private int GetResourceBonusAmount(ResourceType resourceType, string? rewardId, LootSource lootSource) =>
        _resourceBonusCalculators.Sum(calculator => calculator.GetResourceBonusAmount(resourceType, rewardId, lootSource));

    private int GetXpBonusAmount(string xpId, LootSource lootSource) => _resourceBonusCalculators.Sum(calculator => calculator.GetXpBonusAmount(xpId, lootSource));

    /// <summary>
    /// The sum is held at zero, not each part: +8 and -5 add 3, while +5 and -8 add nothing, so a
    /// reward does not get smaller here.
    /// </summary>
    private void ApplyRewardBonusAmount(Reward reward) => reward.Amount += Math.Max(0, _rewardBonusCalculators.Sum(calculator => calculator.GetRewardBonusAmount(reward)));

    private LootReward? CalculateAndApplyLootMultiplierReward(List<LootReward> loot, LootBonus bonus)
    {
        Breadcrumb("Apply loot multiplier");
        if (lootCalculator.CalculateLootMultiplierReward(loot, bonus) is not { } extra) return null;
        ApplyReward(extra.Reward!, applyBonuses: true, LootSource.Chest);
        return extra;
    }

    private List<LootBonus> GetLootBonuses(GameMode gameMode, bool hasLightningVictory, int traitBasedLootMultiplier)
    {
        List<LootBonus> bonuses = [];
        if (hasLightningVictory) bonuses.Add(new(ResourceType.gold, _lightningVictoryBonus, LootSource.LightningVictory, [.. LootSourcesToApplyLightningVictoryTo], null));
        if (traitBasedLootMultiplier > 0)
        {
            bonuses.Add(new(ResourceType.gold, traitBasedLootMultiplier, LootSource.LootMultiplier, [.. LootSourcesToApplyTraitBasedMultiplierTo], null));
        }
        // Several events can run at the same time. Each matching module adds an entry of its own,
        // and modules for other game modes or without a resource are passed over.
        foreach (GameModeExtraRewardEventModuleData module in _liveEventsProgression.GetAllCurrentlyActiveModulesOfType<GameModeExtraRewardEventModuleData>())
        {
            if (!module.AppliesToGameMode(gameMode) || module.rewards.resource is not { } resource) continue;
            bonuses.Add(new(
                resource.category, resource.id!, resource.bonusPercentage, LootSource.LiveEvent, [.. LootSourcesToApplyGameModeExtraRewardLiveEventTo], module));
        }
        return bonuses;
    }

    private void Save() => services.Save.Save(UserProgressionSaveType.All);
    private void Breadcrumb(string format, params object?[] args) => services.Logger.AddBreadcrumb(LogTopic.Loot, format, args);
}
