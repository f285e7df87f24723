namespace KalnBattle;

/// <summary>Units of the Sylvarin faction near the owner ignore battle fatigue.</summary>
public sealed class ConcealedEffect() : BaseEffect(TriggeredAbilityType.Conceal)
{
    protected override TargetsSelector Targets => Concealed(DSL, Constant(Const.range));
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);

    internal static TargetsSelector Concealed(DSLFactory dsl, IAmountFormula range) =>
        dsl.UnitsFromFaction(dsl.SurroundingUnits(dsl.Owner, range, unique: true, includeCenter: false), UnitFaction.Sylvarin);
}

/// <summary>Units of the Sylvarin faction near the owner are harder to hit.</summary>
public sealed class Concealed_CamouflageEffect() : BaseEffect(TriggeredAbilityType.Conceal)
{
    protected override TargetsSelector Targets => ConcealedEffect.Concealed(DSL, Constant(Const.range));
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.Camouflage_HitReduction);
}
