namespace KalnBattle;

// Pain in the minds of enemies makes the owner stronger for the rest of the turn.

/// <summary>Its attacks do as much damage as they can.</summary>
public sealed class ZudedoRuDavaAbility : BaseTriggeredAbility
{
    private const int Victims = 3;

    /// <summary>An attack, when enough enemies have suffered this turn and the owner has no such effect yet.</summary>
    public static AbilityTrigger GetTrigger(DSLFactory dsl, EffectType effectType)
    {
        const UnitSelectionType any = UnitSelectionType.Any;
        var victims = dsl.Enemies(dsl.Owner, dsl.UnitsThatTakenDamageThisTurn(dsl.AllUnits(), DamageProfileType.Psychic, any), any);
        return dsl.On(EventTriggerType.Attack) & dsl.AmountIsEqualOrGreater(victims, dsl.Direct(Victims))
            & !dsl.HasEffect(dsl.Owner, effectType, onlyActive: true);
    }

    protected override IAbilityTrigger CreateTrigger() => GetTrigger(DSL, EffectType.ZudedoRuDava_MaxOutDamage);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddEffect(EffectType.ZudedoRuDava_MaxOutDamage, AbilityStateReference, DSL.Owner, turns: 1);
}

/// <summary>Moves and shoots further.</summary>
public sealed class RealityUnboundAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => ZudedoRuDavaAbility.GetTrigger(DSL, EffectType.RealityUnbound_Movement);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddStaticStatModifierEffect(DSL.Owner, EffectType.RealityUnbound_Movement, StatType.Movement, Constant(Const.extraMovement), turns: 1)
        + DSL.AddStaticStatModifierEffect(DSL.Owner, EffectType.RealityUnbound_Range, StatType.ExtraRange, Constant(Const.extraRange), turns: 1);
}

/// <summary>Each enemy adds to the greatest damage when it suffers for the first time in a turn.</summary>
public sealed class RealityUnboundExtraMaxDamageAbility : BaseTriggeredAbility
{
    public override bool AllowInAtomicMode => true;

    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.FinalDamage)
        & DSL.HasTakenDamageOfDamageProfileThisTurnAmountOfTimes(DSL.Target, DamageProfileType.Psychic, times: 1, UnitSelectionType.OnlyTargetable)
        & DSL.AreEnemies(DSL.Owner, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AddStaticStatModifierEffect(
        DSL.Owner, EffectType.RealityUnbound_ExtraMaxDamage, StatType.ExtraMaxDamage, Variable(Var.extraMaxDmg, abilityState), turns: 1);
}
