namespace KalnBattle.AI;

/// <summary>For owners who like all friends beside them alike, or all that meet a condition.</summary>
/// <param name="weight">The name of what each of them is worth.</param>
public abstract class LikesFriendsPlaybook<TAbility>(TriggeredAbilityType triggeredAbilityType, string weight, Predicate<IEntity>? condition = null)
    : AdjacentUnitPreferenceTriggeredAbilityPlaybook<TAbility>(triggeredAbilityType) where TAbility : class
{
    protected override int GetAdjacentFriendUtility(IEntity friend, UtilityConfig utilityConfig) =>
        condition == null || condition(friend) ? utilityConfig.Get(weight) : 0;
}
