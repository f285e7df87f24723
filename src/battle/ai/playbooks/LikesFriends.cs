namespace KalnBattle.AI;

/// <summary>Base of playbooks for owners that prefer tiles next to friends, or next to friends that meet a condition.</summary>
/// <param name="weight">The name of the weight for each adjacent friend.</param>
public abstract class LikesFriendsPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight, Predicate<IEntity>? condition = null)
    : AdjacentUnitPreferenceTriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    protected override int GetAdjacentFriendUtility(IEntity friend, UtilityConfig utilityConfig) =>
        condition == null || condition(friend) ? utilityConfig.Get(weight) : 0;
}
