namespace KalnBattle;

/// <summary>Friends of the faction near the owner do not tire.</summary>
public sealed class ConcealedEffect() : BaseEffect(TriggeredAbilityType.Conceal)
{
    protected override TargetsSelector Targets => Concealed(DSL, Constant(Const.range));
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.IgnoreBattleFatigue);

    internal static TargetsSelector Concealed(DSLFactory dsl, IAmountFormula range) =>
        dsl.UnitsFromFaction(dsl.SurroundingUnits(dsl.Owner, range, unique: true, includeCenter: false), UnitFaction.Sylvarin);
}

/// <summary>They are hard to hit, too.</summary>
public sealed class Concealed_CamouflageEffect() : BaseEffect(TriggeredAbilityType.Conceal)
{
    protected override TargetsSelector Targets => ConcealedEffect.Concealed(DSL, Constant(Const.range));
    protected override void ApplyInternal(IEntity owner, IEntity target, IEntity effect) => AddSubEffect(effect, target, EffectType.Camouflage_HitReduction);
}
