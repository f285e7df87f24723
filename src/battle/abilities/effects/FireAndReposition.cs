namespace KalnBattle;

/// <summary>The owner takes less damage from ranged attacks outside its own turn.</summary>
public sealed class FireAndReposition_ReduceDmgEffect() : BonusEffect(ActiveAbilityType.FireAndReposition)
{
    protected override AbilityTrigger ActiveWhen => !DSL.IsOwnersTurn();

    protected override EffectBonus? DefenceDamage =>
        Minus(Variable(Var.dmgReduction), OwnerIsAttacked & DSL.IsRangedAttack() & !DSL.IsOwnersTurn()) with { AbilityOrEffect = null };
}
