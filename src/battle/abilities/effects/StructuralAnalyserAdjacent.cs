namespace KalnBattle;

/// <summary>Against targets that have been lit up.</summary>
public sealed class StructuralAnalyserAdjacentEffect() : BonusEffect(TriggeredAbilityType.StructuralAnalyser)
{
    protected override TargetsSelector Targets => AdjacentFriends;

    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerAttacksFromAfar & DSL.HasEffect(DSL.Target, EffectType.Lumivex));
}
