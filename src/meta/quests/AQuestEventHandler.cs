/*
 * Gives each quest event an empty body, so that a subclass overrides only those it reacts to and
 * the others pass without effect. It is the counterpart to AQuestEventDispatcher, which forwards
 * the events instead of ending them.
 */
using KalnBattle;
using KalnCore;

namespace KalnMeta;

/// <summary>Ignores every event. For handlers that need only a few.</summary>
public abstract class AQuestEventHandler : IQuestEventHandler
{
    /// <summary>
    /// Default values are taken from the type through which the method is called, not from the
    /// override that runs. An override should repeat the same null defaults, or calls that leave
    /// out these arguments would differ by the type of the variable.
    /// </summary>
    public virtual void BattleEnded(
        GameMode gameMode, BattleOutcome outcome, bool wasLightningVictory, IBattleStatisticQuery battleStatisticQuery, int? trackIndex = null,
        WavesBattleState? wavesBattleState = null) { }
    public virtual void AppliedAnUpgrade() { }
    public virtual void ChestOpened() { }
    public virtual void LocationRaided(GameMode gameMode, int locationIndex, IEnumerable<string> enemies, bool isLightningRaid) { }
    public virtual void ItemUpgraded() { }
    public virtual void UpgradedAnAbility() { }
    public virtual void ItemDusted(int amountOfDustReceived) { }
    public virtual void ReduceResource(ResourceCategory category, string resourceId, int amount) { }
    public virtual void RewardApplied(Reward reward, int amount) { }
    public virtual void HeroUnlocked(string unitId) { }
    public virtual void HeroProgressionIndexChanged() { }
    public virtual void HeroRankChanged() { }
    public virtual void HeroXpLevelChanged() { }
    public virtual void GuildBombUsed() { }
    public virtual void GuildDonatedToGiftRequest(int resourceGained) { }
    public virtual void QuestClaimed(QuestOwnerType ownerType, bool isBattlePass) { }
    public virtual void UseRequisitionOrders(int amount) { }
    public virtual void JoinedGuild() { }
    public virtual void ClaimedPowerLevelChanged(Level newPowerLevel) { }
    public virtual void ClaimedLoginBonus() { }
    public virtual void StaminaUsed(int amount, IAbstractStaminaProgression progression) { }
}
