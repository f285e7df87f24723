/*
 * Scores the units beside a tile for a triggered ability by sending friends and enemies through
 * one shared GetUtility, so the side makes no difference to the result.
 */
namespace KalnBattle.AI;

/// <summary>Prefers tiles next to explosive objects, no matter whose they are.</summary>
public abstract class AUnbridledCarnagePlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType)
    : AdjacentUnitPreferenceTriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    protected override int GetAdjacentFriendUtility(IEntity friend, UtilityConfig utilityConfig) => GetUtility(friend, utilityConfig);
    protected override int GetAdjacentEnemyUtility(IEntity enemy, UtilityConfig utilityConfig) => GetUtility(enemy, utilityConfig);

    /// <summary>
    /// Both tests must hold: an explosive unit without the Object trait scores 0.
    /// </summary>
    private static int GetUtility(IEntity unit, UtilityConfig utilityConfig) =>
        unit.HasTrait(UnitTrait.Object) && unit.IsLikeExplosive() ? utilityConfig.Get("UNBRIDLEDCARNAGE_AdjacentExplosive") : 0;
}
