namespace KalnBattle.AI;

/// <summary>Prefers tiles next to a damaged friendly machine. More than one adds nothing.</summary>
public sealed class FabricatorClawArrayPlaybook()
    : LikesFriendsPlaybook<FabricatorClawArrayAbility>(TriggeredAbilityType.FabricatorClawArray, "FABRICATORCLAWARRAY_AdjacentFriend")
{
    protected override int GetMaxAdjacentFriendsToCount() => 1;

    protected override List<IEntity> FilterAdjacentFriends(List<IEntity> adjacentFriends) =>
        adjacentFriends.FindAll(friend => friend.HasTrait(UnitTrait.Mechanical) && Query.CanBeRepaired(friend, HealScope.Unit));
}
