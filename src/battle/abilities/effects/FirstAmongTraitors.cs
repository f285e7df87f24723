namespace KalnBattle;

/// <summary>Marks friends with the trait DeathToTheFalseSovereign. The ability of that name lets marked units strike twice.</summary>
public sealed class FirstAmongTraitors_ExtraHitEffect() : BaseEffect(TriggeredAbilityType.FirstAmongTraitors)
{
    protected override TargetsSelector Targets =>
        DSL.UnitsWithTrait(DSL.Friends(DSL.Owner, DSL.AllAliveUnits()), UnitTrait.DeathToTheFalseSovereign);
}

public sealed class FirstAmongTraitors_ExtraDmgEffect()
    : DynamicStatModifierEffect(TriggeredAbilityType.FirstAmongTraitors, Var.extraDmg, TriggeredAbilityType.FirstAmongTraitors)
{
    protected override TargetsSelector Targets => DSL.UnitsWithTrait(DSL.SurroundingFriends(DSL.Owner, 1, unique: true), UnitTrait.Chaos);
}
