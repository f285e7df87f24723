namespace KalnBattle;

/// <summary>
/// In the turn of its owner, on enemies beside friends who have used an ability in it. They suffer more from all friends of whoever is
/// behind the effect.
/// </summary>
public abstract class ALegendaryCommander_BaseEffect() : BonusEffect(TriggeredAbilityType.LegendaryCommander)
{
    protected override AbilityTrigger ActiveWhen => DSL.IsOwnersTurn();

    protected override TargetsSelector Targets => DSL.Enemies(
        DSL.Owner,
        DSL.AdjacentUnits(
            DSL.Filter(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), DSL.HasUsedActiveAbilityThisTurn(DSL.ActiveTarget)), unique: true));

    protected AbilityTrigger FriendAttacksOwner => OwnerIsAttacked & DSL.AreFriends(DSL.Caster, SourceUnit);
}
