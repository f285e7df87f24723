namespace KalnBattle.AI;

/// <summary>One machine to repair is as good as many.</summary>
public sealed class FabricatorClawArrayPlaybook()
    : LikesFriendsPlaybook<FabricatorClawArrayAbility>(TriggeredAbilityType.FabricatorClawArray, "FABRICATORCLAWARRAY_AdjacentFriend")
{
    protected override int GetMaxAdjacentFriendsToCount() => 1;

    protected override List<IEntity> FilterAdjacentFriends(List<IEntity> adjacentFriends) =>
        adjacentFriends.FindAll(friend => friend.HasTrait(UnitTrait.Mechanical) && Query.CanBeRepaired(friend, HealScope.Unit));
}
