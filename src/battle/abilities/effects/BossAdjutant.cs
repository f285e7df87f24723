namespace KalnBattle;

public sealed class BossAdjutantEffect_Old() : ADamageDefenseModifierAbilityEffect(TriggeredAbilityType.BossAdjutant_Old)
{
    protected override EffectBonus? CreateDamageDefenseModifier(AbilityState abilityState, IEntity effect) =>
        EffectBonus.ForPercentDecrease(DSL.OwnerIsTarget, Constant(Const.dmgPctReduction), null, SourceAbility);
}

/// <summary>Lowers the damage that the target takes. The effect's level is the number of attacks to which the adjutant can still react this turn.</summary>
public sealed class BossAdjutantEffect() : BonusEffect(TriggeredAbilityType.BossAdjutant)
{
    protected override EffectBonus? DefenceDamage => PercentLess(Variable(Var.dmgPctReduction), OwnerIsAttacked);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_EffectActivation
            ? React(DSL.OwnerIsAlive() & DSL.IsOwnersTurn(), DSL.SetEffectLevel(DSL.Get(effect), Constant(Const.nrOfAttacks)))
            : null;
}
