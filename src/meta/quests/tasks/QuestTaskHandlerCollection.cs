/*
 * Builds the table that leads from a QuestTaskType to the handler that counts progress for it, and
 * answers lookups in it. QuestTaskHandlerCollection has the table made once, while it is being
 * constructed, and afterwards only reads it. QuestTaskHandlerUtil does the wiring: it creates the
 * handlers and gives each the progressions, unit properties, contract or logger that its
 * constructor asks for. A lookup therefore returns the same handler object every time, and details
 * that differ between tasks, such as a faction or a campaign, are read through GetTaskParameters
 * when a handler runs.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>One handler for each kind of task, shared by all quests.</summary>
public class QuestTaskHandlerCollection(
    IUnitPropertiesProvider unitPropertiesProvider, IGuildProgression guildProgression, IPlayerProgression playerProgression, IUnitProgression unitProgression,
    ICampaignProgressions campaignProgressions, IBattlePassProgression battlePassProgression, IKalnLogger logger) : IQuestTaskHandlerCollection
{
    /// <summary>
    /// Filled by a field initializer, so the providers and progressions must already exist when the
    /// collection is constructed. They are handed to the handlers at that moment, but the handlers
    /// shown here query them only later, when an event or an initialization reaches them. The
    /// Contract made here goes to all handlers that take one, so failed parameter checks are
    /// reported under the same name and log topic. As one handler serves every quest with its task
    /// type, a value that belongs to a single quest must not be kept in a field of a handler.
    /// </summary>
    private readonly Dictionary<QuestTaskType, AQuestTaskHandler> _taskHandlers = QuestTaskHandlerUtil.MapTaskHandlers(
        unitPropertiesProvider, guildProgression, playerProgression, unitProgression, campaignProgressions, battlePassProgression, logger,
        new("QuestTaskHandler", LogTopic.Quests, logger));

    /// <summary>
    /// Gives null for a task type without a row in the table, where the dictionary's indexer would
    /// throw. Callers must handle that null, for instance when a new QuestTaskType has been added
    /// to the enum but not yet to MapTaskHandlers. The lookup creates nothing, so two quests with
    /// the type WinCampaignBattles get the same WinBattlesTaskHandler.
    /// </summary>
    public AQuestTaskHandler? GetTaskHandler(QuestTaskType taskType) => _taskHandlers.GetValueOrDefault(taskType);
}

/// <summary>
/// Keeps the wiring static and free of state: everything a handler depends on comes in as a
/// parameter. The result can therefore be built from any set of implementations of these
/// interfaces, without a QuestTaskHandlerCollection.
/// </summary>
public static class QuestTaskHandlerUtil
{
    /// <summary>
    /// Each call creates a new dictionary with new handlers. A new task type needs a row here, or
    /// GetTaskHandler returns null for it. Rows use the indexer, so a repeated key would silently
    /// replace the earlier handler instead of throwing. Key and class names can differ, as with
    /// CollectPiecesOfLoot and LootCollectedTaskHandler, so this table alone decides the pairing.
    /// WinCampaignBattles has its five game modes fixed here, while PlayBattlesInGameMode gets no
    /// mode. UnlockUnitTaskHandler and CompleteQuestOfTypeTaskHandler read task parameters but take
    /// no contract: a missing one just counts nothing.
    /// </summary>
    public static Dictionary<QuestTaskType, AQuestTaskHandler> MapTaskHandlers(
        IUnitPropertiesProvider unitPropertiesProvider, IGuildProgression guildProgression, IPlayerProgression playerProgression, IUnitProgression unitProgression,
        ICampaignProgressions campaignProgressions, IBattlePassProgression battlePassProgression, IKalnLogger logger, Contract contract) => new()
        {
            [QuestTaskType.WinCampaignBattles] = new WinBattlesTaskHandler(GameMode.Campaign, GameMode.EliteCampaign, GameMode.MirrorCampaign, GameMode.MirrorEliteCampaign, GameMode.CampaignEvent),
            [QuestTaskType.SlayEnemiesWithRangedAttacks] = new SlayEnemiesWithRangedAttacksTaskHandler(),
            [QuestTaskType.SlayEnemiesWithMeleeAttacks] = new SlayEnemiesWithMeleeAttacksTaskHandler(),
            [QuestTaskType.SlayEnemiesWithClass] = new SlayEnemiesWithClassTaskHandler(contract),
            [QuestTaskType.SlayEnemiesWithColor] = new SlayEnemiesWithColorTaskHandler(contract),
            [QuestTaskType.UseAbilityWithClass] = new UseAbilityWithClassTaskHandler(contract),
            [QuestTaskType.UseAbilityWithColor] = new UseAbilityWithColorTaskHandler(contract),
            [QuestTaskType.DealDamage] = new DealDamageTaskHandler(),
            [QuestTaskType.DealDamageOfType] = new DealDamageOfTypeTaskHandler(contract),
            [QuestTaskType.DealAbilityDamage] = new DealAbilityDamageTaskHandler(),
            [QuestTaskType.ApplyUpgrades] = new ApplyUpgradeTaskHandler(),
            [QuestTaskType.WinLightningVictories] = new WinLightningVictoryTaskHandler(),
            [QuestTaskType.PlayPvpBattles] = new PlayPvpBattlesTaskHandler(),
            [QuestTaskType.PlayBattlesInGameMode] = new PlayBattlesInGameModeTaskHandler(contract),
            [QuestTaskType.HealHealth] = new HealHealthTaskHandler(),
            [QuestTaskType.WinBattlesWithHero] = new WinBattlesWithHeroTaskHandler(contract),
            [QuestTaskType.WinBattlesWithFactionLineup] = new WinBattlesWithFactionLineupTaskHandler(unitPropertiesProvider, contract),
            [QuestTaskType.WinBattlesWithColorLineup] = new WinBattlesWithColorLineupTaskHandler(unitPropertiesProvider, contract),
            [QuestTaskType.RaidBattles] = new RaidBattleTaskHandler(),
            [QuestTaskType.OpenChests] = new OpenChestTaskHandler(),
            [QuestTaskType.SlayEnemiesOfFaction] = new SlayEnemiesOfFactionTaskHandler(unitPropertiesProvider, contract),
            [QuestTaskType.DealDamageWithColor] = new DealDamageWithColorTaskHandler(contract),
            [QuestTaskType.DealDamageWithHero] = new DealDamageWithHeroTaskHandler(contract),
            [QuestTaskType.DealAbilityDamageWithClass] = new DealAbilityDamageWithClassTaskHandler(contract),
            [QuestTaskType.DealAbilityDamageWithColor] = new DealAbilityDamageWithColorTaskHandler(contract),
            [QuestTaskType.DealAbilityDamageWithHero] = new DealAbilityDamageWithHeroTaskHandler(contract),
            [QuestTaskType.SlayEnemiesWithHero] = new SlayEnemiesWithHeroTaskHandler(contract),
            [QuestTaskType.DealDamageWithClass] = new DealDamageWithClassTaskHandler(contract),
            [QuestTaskType.SlayEnemiesOfColor] = new SlayEnemiesOfColorTaskHandler(unitPropertiesProvider, contract),
            [QuestTaskType.UseAbilityWithHero] = new UseAbilityWithHeroTaskHandler(contract),
            [QuestTaskType.UseAbility] = new UseAbilityTaskHandler(),
            [QuestTaskType.UseAbilityWithFaction] = new UseAbilityWithFactionTaskHandler(contract),
            [QuestTaskType.UseAbilityWithFactionTrait] = new UseAbilityWithFactionTraitTaskHandler(contract),
            [QuestTaskType.SlayEnemiesOfFactionTrait] = new SlayEnemiesOfFactionTraitTaskHandler(unitPropertiesProvider, contract),
            [QuestTaskType.SlayEnemiesWithFaction] = new SlayEnemiesWithFactionTaskHandler(contract),
            [QuestTaskType.SlayEnemiesWithFactionTrait] = new SlayEnemiesWithFactionTraitTaskHandler(contract),
            [QuestTaskType.WinBattlesWithFactionTraitLineup] = new WinBattlesWithFactionTraitLineupTaskHandler(unitPropertiesProvider, contract),
            [QuestTaskType.UpgradeAbility] = new UpgradeAbilityTaskHandler(),
            [QuestTaskType.DealDamageOfProfileType] = new DealDamageOfProfileTypeTaskHandler(contract),
            [QuestTaskType.UnlockUnit] = new UnlockUnitTaskHandler(unitProgression),
            [QuestTaskType.PlayBattlesInGameModeWithTrack] = new PlayBattlesInGameModeWithTrackTaskHandler(contract),
            [QuestTaskType.SlayEnemiesWithDamageProfile] = new SlayEnemiesWithDamageProfileTaskHandler(contract),
            [QuestTaskType.SlayEnemiesWithTrait] = new SlayEnemiesWithTraitTaskHandler(contract),
            [QuestTaskType.WinBattlesWithoutDamageProfile] = new WinBattlesWithoutDamageProfileTaskHandler(contract),
            [QuestTaskType.WinBattlesWithoutTrait] = new WinBattlesWithoutTraitTaskHandler(contract),
            [QuestTaskType.WinBattlesWithoutUsingSummons] = new WinBattlesWithoutUsingSummonsTaskHandler(),
            [QuestTaskType.SlayEnemies] = new SlayEnemiesTaskHandler(unitPropertiesProvider),
            [QuestTaskType.SlayEnemiesFromHigherElevation] = new SlayEnemiesFromHigherElevationTaskHandler(),
            [QuestTaskType.TraverseHexes] = new TraverseHexesTaskHandler(),
            [QuestTaskType.DealDamageInGameModes] = new DealDamageInGameModesTaskHandler(contract),
            [QuestTaskType.ScoreHitsInGameModes] = new ScoreHitsInGameModesTaskHandler(contract),
            [QuestTaskType.ScoreCritsInGameModes] = new ScoreCritsInGameModesTaskHandler(contract),
            [QuestTaskType.AttackUnitsInGameModes] = new AttackUnitsInGameModesTaskHandler(contract),
            [QuestTaskType.DealDamageToUnitId] = new DealDamageToUnitIdTaskHandler(contract),
            [QuestTaskType.CollectPiecesOfLoot] = new LootCollectedTaskHandler(),
            [QuestTaskType.ThrowGuildBomb] = new ThrowGuildBombTaskHandler(),
            [QuestTaskType.GainGoldFromGuildGifts] = new GainGoldFromGuildGiftsTaskHandler(),
            [QuestTaskType.CompletePersonalQuests] = new CompletePersonalQuestsTaskHandler(),
            [QuestTaskType.UseRequisitionOrders] = new UseRequisitionOrdersTaskHandler(),
            [QuestTaskType.JoinGuild] = new JoinGuildTaskHandler(guildProgression),
            [QuestTaskType.HavePowerLevel] = new HavePowerLevelTaskHandler(playerProgression),
            [QuestTaskType.HaveHeroOfFactionAtLevel] = new HaveHeroOfFactionAtLevelTaskHandler(contract, unitProgression),
            [QuestTaskType.HaveHeroOfFactionAtRank] = new HaveHeroOfFactionAtRankTaskHandler(contract, unitProgression),
            [QuestTaskType.HaveHeroOfFactionAtAbilityLevel] = new HaveHeroOfFactionAtAbilityLevelTaskHandler(contract, unitProgression),
            [QuestTaskType.BeatLevelOfCampaign] = new BeatLevelOfCampaignTaskHandler(campaignProgressions, contract, logger),
            [QuestTaskType.ClaimLoginBonus] = new ClaimLoginBonusTaskHandler(),
            [QuestTaskType.ReachBattlePassTier] = new ReachBattlePassTierTaskHandler(battlePassProgression),
            [QuestTaskType.DealDamageToFaction] = new DealDamageToFactionTaskHandler(contract),
            [QuestTaskType.SlayEnemiesOfTrait] = new SlayEnemiesOfTraitTaskHandler(unitPropertiesProvider, contract),
            [QuestTaskType.SlayEnemiesOfUnitId] = new SlayEnemiesOfUnitIdTaskHandler(unitPropertiesProvider, contract),
            [QuestTaskType.SpendStamina] = new SpendStaminaTaskHandler(),
            [QuestTaskType.ScoreCrits] = new ScoreCritsTaskHandler(),
            [QuestTaskType.ScoreBlocks] = new ScoreBlocksTaskHandler(),
            [QuestTaskType.Overkill] = new OverkillsTaskHandler(),
            [QuestTaskType.Summon] = new FriendlySummonsTaskHandler(),
            [QuestTaskType.CompleteQuestOfType] = new CompleteQuestOfTypeTaskHandler(),
            [QuestTaskType.DefeatWaves] = new DefeatWavesTaskHandler(),
        };
}
