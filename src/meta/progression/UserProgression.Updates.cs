/*
 * Passes events on to the classes that work on the player's state, by calling them one by one in a
 * fixed order: a new configuration, a new global configuration, a reset, a frame and a state from
 * the server. Nothing registers itself here, so a new class needs a line in each method whose
 * event concerns it. UpdateConfig also keeps the configuration, from which ResetUser later takes
 * the values of the start.
 */
namespace KalnMeta;

public partial class UserProgression
{
    /// <summary>Hands a newer configuration to everybody. Who comes later may ask those before.</summary>
    public void UpdateConfig(GameConfigDto gameConfig)
    {
        // ResetUser reads this field, so a reset after an update uses the newest values.
        _gameConfig = gameConfig;
        GlobalValuesDTO globalValues = gameConfig.globalValues;
        _statsFormula.UpdateConfig(gameConfig);
        _powerFormula.UpdateConfig(gameConfig.units);
        _itemStatsFormula.UpdateConfig(gameConfig);
        _lootCalculator.UpdateConfig(gameConfig);
        // Stands above the progressions, so that a feature check during their update already
        // follows the new configuration.
        FeatureUnlocker.UpdateConfig(gameConfig);
        _onlineFeatureDecider.UpdateConfig(gameConfig.onlineFeatures, gameConfig.loot);
        _resourceProgression.UpdateConfig(gameConfig.resourceCrafting, globalValues.resourceCaps);
        _playerProgression.UpdateConfig(gameConfig.player, gameConfig.avatars, gameConfig.timedReminders, gameConfig.views);
        _staminaProgression.UpdateConfig(globalValues);
        _adsProgression.UpdateConfig(globalValues.ads);
        _dropChanceCalculator.UpdateConfig(gameConfig);
        _elderShopProgression.UpdateConfig(gameConfig.units.elderShop);
        _staminaShopProgression.UpdateConfig(gameConfig.shop.staminaShopTiers, globalValues);
        _upgradeProgression.UpdateConfig(gameConfig.upgrades);
        _itemProgression.UpdateConfig(gameConfig.items, globalValues);
        _unitProgression.UpdateConfig(gameConfig.units, globalValues);
        _productProgression.UpdateConfig(gameConfig.shop, gameConfig.loot, globalValues, gameConfig.summoningPortal, gameConfig.views, gameConfig.filters);
        _consumableProgression.UpdateConfig(gameConfig.consumables);
        _lootProgression.UpdateConfig(gameConfig.units.heroConversion, gameConfig.units.heroConversionMoW, gameConfig.loot, globalValues.lightningVictoryBonus);
        _liveEventsProgression.UpdateConfig(gameConfig.liveEvents);
        _battlePassProgression.UpdateConfig(globalValues);
        _tieredProgressRewardsProgression.UpdateConfig(gameConfig.loot);
        // Runs before the quests, achievements and others below are updated, so it must not rely
        // on their new values.
        _tieredProgressRewardsProgression.PostUpdateConfig();
        _liveEventsStaminaProgression.PostUpdateConfig();
        _questProgression.UpdateConfig(gameConfig.quests);
        _achievementProgression.UpdateConfig(gameConfig.achievements);
        _subscriptionProgression.UpdateConfig(gameConfig.subscriptions);
        _referralProgression.UpdateConfig(gameConfig);
        _campaignProgressions.UpdateConfigs(gameConfig.battles.campaigns, globalValues);
        _campaignEventProgression.UpdateConfig(globalValues, gameConfig.battles.campaigns);
        LoyaltyProgression.UpdateConfig(gameConfig.loyalty, gameConfig.loot);
        _leaderboardProgression.UpdateConfig(globalValues);
        _pvpProgression.UpdateConfig(globalValues);
        _syncPvpProgression.UpdateConfig(globalValues, gameConfig.battles.syncPvpRulesetConfigs, gameConfig.battles.battleSets);
        _syncPvpProgression.PostUpdateConfig();
        // This class is handed no configuration here and only gets this second step.
        _linearHeroEventProgression.PostUpdateConfig();
        _legendaryEventProgression.UpdateConfig(gameConfig.battles.battleSets, globalValues);
        _legendaryEventProgression.PostUpdateConfig();
        _liveEventsSurvivalModuleProgression.UpdateConfig(gameConfig.battles.battleSets);
        _wavesProgression.UpdateConfig(gameConfig.battles.waves, globalValues);
        _treasureBeachProgression.UpdateConfig(gameConfig.battles.treasureBeach, globalValues);
        _guildBossProgression.UpdateConfig(globalValues, gameConfig.battles.guildBoss);
        _whereToFindUtil.UpdateConfig(gameConfig);
        _whereToFindUtil.PostUpdateConfig();
        _guildProgression.UpdateConfig(gameConfig.guilds, globalValues);
        _defeatTipsUtil.UpdateConfig(gameConfig.defeatTips);
        // Listeners run within this call. If an update above throws, they are not told, and the
        // classes after it keep the previous configuration.
        OnPostGameConfigUpdate?.Invoke();
    }

    public void UpdateGlobalConfig(GlobalConfigDto globalConfigDto)
    {
        _termsOfServiceProgression.UpdateConfig(globalConfigDto.general);
        _unitProgression.UpdateGlobalConfig(globalConfigDto.guildBoss?.unitSets);
        // Without a guildBoss section the guild bosses keep their last global values, whereas the
        // units and guilds are called with null and have to handle it.
        if (globalConfigDto.guildBoss != null) _guildBossProgression.UpdateGlobalConfig(globalConfigDto.guildBoss);
        _guildProgression.UpdateGlobalConfig(globalConfigDto.guild?.guildLevelsConfig);
        _guildQuestProgression.UpdateConfig(globalConfigDto.guild?.quests);
        // Comes last here, unlike in UpdateConfig, so during the calls above it still answers by
        // the previous global configuration.
        FeatureUnlocker.UpdateGlobalConfig(globalConfigDto);
    }

    /// <summary>Begins anew as a new player.</summary>
    public void ResetUser()
    {
        // Resets each public field of the data that is an ISavedRecord, so a new saved part needs
        // no line here. The calls below are for the classes themselves.
        userProgressionData.Reset();
        _productProgression.Reset();
        _questProgression.ResetUser();
        _transferCodeProgression.Reset();
        staminaProgression.SetStartStateToNow();
        _wavesProgression.Reset();
        _treasureBeachProgression.Reset();
        _guildBossProgression.Reset();
        _battleReconciliation.Reset();
        // Has to follow all resets, which could otherwise wipe the units, resources and stamina it
        // hands out.
        SetInitialValues(userProgressionData, _gameConfig);
        // The state is only written at the end of the frame; until then the file still holds the
        // old player.
        _userProgressionSave.Save(UserProgressionSaveType.All);
    }

    /// <summary>Once a frame.</summary>
    public void Update()
    {
        // Saving is not driven from here: IUserProgressionSave.Update needs its own call each
        // frame.
        RefreshStateProgression.Update();
        ExperimentProgression.Update();
        _pushNotificationProgression.Update();
        _syncPvpProgression.Update();
    }

    /// <summary>
    /// The calls take no arguments, so the server's values must already be in the saved data when
    /// this runs.
    /// </summary>
    void OnSyncedPlayerState()
    {
        RefreshStateProgression.PostSyncFromPlayerState();
        _tieredProgressRewardsProgression.PostSyncFromPlayerState();
        _liveEventsStaminaProgression.PostSyncFromPlayerState();
        _questProgression.PostSyncFromPlayerState();
        // Comes before the synchronous PvP here, while UpdateConfig calls these two the other way
        // round.
        _linearHeroEventProgression.PostSyncFromPlayerState();
        _syncPvpProgression.PostSyncFromPlayerState();
        _legendaryEventProgression.PostSyncFromPlayerState();
        _seasonalEventProgression.PostSyncFromPlayerState();
    }
}
