namespace KalnBattle.AI;

/// <summary>Likes whatever may blow up, whoever it belongs to.</summary>
public abstract class AUnbridledCarnagePlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType)
    : AdjacentUnitPreferenceTriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    protected override int GetAdjacentFriendUtility(IEntity friend, UtilityConfig utilityConfig) => GetUtility(friend, utilityConfig);
    protected override int GetAdjacentEnemyUtility(IEntity enemy, UtilityConfig utilityConfig) => GetUtility(enemy, utilityConfig);

    private static int GetUtility(IEntity unit, UtilityConfig utilityConfig) =>
        unit.HasTrait(UnitTrait.Object) && unit.IsLikeExplosive() ? utilityConfig.Get("UNBRIDLEDCARNAGE_AdjacentExplosive") : 0;
}
