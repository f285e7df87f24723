namespace KalnBattle;

/// <summary>Base of effects on enemies next to friends that have used an ability this turn. All friends of the commander deal more damage to these enemies. Active in the owner's turn.</summary>
public abstract class ALegendaryCommander_BaseEffect() : BonusEffect(TriggeredAbilityType.LegendaryCommander)
{
    protected override AbilityTrigger ActiveWhen => DSL.IsOwnersTurn();

    protected override TargetsSelector Targets => DSL.Enemies(
        DSL.Owner,
        DSL.AdjacentUnits(
            DSL.Filter(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), DSL.HasUsedActiveAbilityThisTurn(DSL.ActiveTarget)), unique: true));

    protected AbilityTrigger FriendAttacksOwner => OwnerIsAttacked & DSL.AreFriends(DSL.Caster, SourceUnit);
}
