namespace KalnBattle;

/// <summary>Protects the owner until an attack gets through to its health or is blocked. The next turn of either side restores the protection.</summary>
public class BulwarkArmour_ReduceDmg_Effect() : PlayerTurnEffect(TurnsEnabled.Both, ActivationFrequency.OncePerTurn, TriggeredAbilityType.BulwarkArmour)
{
    private EffectBonus? _reduction;

    public override bool AllowInAtomicMode => true;
    protected override bool ActivateOnResurrect => true;

    private DamageProfileType[] ExcludedDamageProfiles => [.. Config.GetEnumArrayConstant<DamageProfileType>(Const.excludedDamageProfiles)];

    // The configured percentage is negative, so the increase lowers the damage.
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) => _reduction ??=
        EffectBonus.ForPercentIncrease(
            DSL.OwnerIsTarget & !DSL.DamageProfileIs(ExcludedDamageProfiles), Constant(Const.dmgPctReduction), null, SourceAbility);

    protected override AbilityTrigger ReactsWhen =>
        DSL.On(EventTriggerType.Attack) & DSL.AreEqual(DSL.Units(DSL.Target, unique: true), DSL.Owner) &
        DSL.CurrentAttackDamageProfilesContainOtherThan(ExcludedDamageProfiles, includeNotApplied: true) &
        !DSL.AmountIsGreaterThanZero(DSL.StatAmount(DSL.Target, StatType.Shield)) &
        (DSL.AmountIsGreaterThanZero(DSL.HealthDamageFromEvent()) | DSL.WasBlock());

    protected override AbilityBehaviour CreateTargetTriggerBehaviour(IEntity effect, AbilityState abilityState, AbilityEntities entities) =>
        DSL.DeactivateEffect(effect);
}

/// <summary>Displays whether the armour protects.</summary>
public sealed class BulwarkArmour_Visual_Effect : BulwarkArmour_ReduceDmg_Effect
{
    public override bool AllowInAtomicMode => false;
    protected override EffectBonus? CreateEffectDamageMalusForDefense(AbilityState abilityState, IEntity effect) => null;
}
