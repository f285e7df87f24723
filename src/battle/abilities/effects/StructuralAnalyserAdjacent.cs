namespace KalnBattle;

/// <summary>Adjacent friends deal more damage to marked targets with ranged attacks.</summary>
public sealed class StructuralAnalyserAdjacentEffect() : BonusEffect(TriggeredAbilityType.StructuralAnalyser)
{
    protected override TargetsSelector Targets => AdjacentFriends;

    protected override EffectBonus? AttackDamage =>
        Plus(Variable(Var.extraDmg), OwnerAttacksFromAfar & DSL.HasEffect(DSL.Target, EffectType.Lumivex));
}
