/*
 * Lets game code report what the player did through calls that return nothing, so a sender does
 * not learn whether any quest has moved. Some calls carry the amounts, others are bare signals.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Gets all events that quests, achievements and trackers can count.</summary>
public interface IQuestEventHandler
{
    /// <summary>
    /// The statistics are passed whole, so that each receiver can count with its own filters, as
    /// AQuestTaskHandler.GetAmountOfEnemiesDefeated does.
    /// </summary>
    void BattleEnded(
        GameMode gameMode, BattleOutcome outcome, bool wasLightningVictory, IBattleStatisticQuery battleStatisticQuery, int? trackIndex = null,
        WavesBattleState? wavesBattleState = null);
    void LocationRaided(GameMode gameMode, int locationIndex, IEnumerable<string> enemies, bool isLightningRaid);
    void AppliedAnUpgrade();
    void UpgradedAnAbility();
    void ChestOpened();
    void ItemUpgraded();
    void ItemDusted(int amountOfDustReceived);
    void ReduceResource(ResourceCategory category, string resourceId, int amount);
    void RewardApplied(Reward reward, int amount);
    void HeroUnlocked(string unitId);
    /// <summary>
    /// Carries no index, so a receiver has to read it elsewhere.
    /// </summary>
    void HeroProgressionIndexChanged();
    void HeroRankChanged();
    void HeroXpLevelChanged();
    void GuildBombUsed();
    void GuildDonatedToGiftRequest(int resourceGained);
    void QuestClaimed(QuestOwnerType ownerType, bool isBattlePass);
    void UseRequisitionOrders(int amount);
    void JoinedGuild();
    void ClaimedPowerLevelChanged(Level newPowerLevel);
    void ClaimedLoginBonus();
    void StaminaUsed(int amount, IAbstractStaminaProgression progression);
}
