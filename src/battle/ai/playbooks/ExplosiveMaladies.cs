/*
 * Weights adjacent friends by type for the base playbook, which handles the adjacency.
 */
namespace KalnBattle.AI;

public sealed class ExplosiveMaladiesPlaybook()
    : AdjacentUnitPreferenceTriggeredAbilityPlaybook<ExplosiveMaladiesAbility>(TriggeredAbilityType.ExplosiveMaladies)
{
    /// <summary>
    /// The ranged check comes first, so a ranged Chaos friend gets the ranged weight only.
    /// </summary>
    protected override int GetAdjacentFriendUtility(IEntity friend, UtilityConfig utilityConfig) =>
        friend.HasRangedWeapon() ? utilityConfig.Get("EXPLOSIBEMALADIES_AdjacentRangedFriend")
        : friend.HasTrait(UnitTrait.Chaos) ? utilityConfig.Get("EXPLOSIBEMALADIES_AdjacentChoasMeleeFriend")
        : 0;
}
