namespace KalnBattle;

/// <summary>Base of the circles of a firestorm around the owner's tile. In the next turn of the caster a circle burns the enemies on it, and the next, smaller circle follows.</summary>
public abstract class ZavrithsFirestormBaseEffect(int rounds, EffectType? nextEffect, AbilityOrEffect abilityOrEffect) : BaseEffect(abilityOrEffect)
{
    private readonly int _rounds = rounds;
    private readonly EffectType? _nextEffect = nextEffect;

    /// <summary>The tiles at the distance that the fire can reach: they are not blocked, and their height differs little from the owner's.</summary>
    public static TargetsSelector GetTargetTiles(DSLFactory dsl, TargetsSelector center, int distance) =>
        dsl.Walkable(dsl.TilesOnSameElevation(dsl.Owner, dsl.TilesAtDistance(center, dsl.Direct(distance)), allowedDifference: 2));

    public TargetsSelector GetTargetTiles(TargetsSelector center) => GetTargetTiles(DSL, center, GetDistance());
    public int GetDistance() => Config.GetNumberConstant(Const.range_2) - Config.GetNumberConstant(Const.range) * _rounds + 1;
    public int GetExtraHits() => Config.GetNumberConstant(Const.extraHits) * Math.Abs(GetDistance() - 3);

    protected override TargetsSelector Targets => GetTargetTiles(DSL.Owner);

    protected override List<ITriggeredAbility>? CreateHandleTriggerAbilitiesInternal(AbilityEntities entities, IEntity effect, EventTriggerType triggerType) =>
        triggerType == EventTriggerType.TurnStart_DelayedAttacks
            ? React(DSL.IsTurnOf(GetSourceUnitSelector(effect)) & DSL.IsAlive(GetSourceUnitSelector(effect)), Burn(effect))
            : null;

    private AbilityBehaviour Burn(IEntity effect)
    {
        var center = DSL.Cache(DSL.OwnerOfEffect(DSL.Entity(effect)));
        var source = GetSourceUnitSelector(effect);
        var attack = DSL.AttackWithAbilityDamage(
            source, DSL.Enemies(source, GetTargetTiles(center)), GetMinMaxDamage(effect, isPrediction: false), Config.GetDamageProfile(),
            Config.GetNumberConstant(Const.nrOfHits) + GetExtraHits(), ActiveAbilityType.ZavrithsFirestorm);
        var next = _nextEffect is { } nextEffect
            ? DSL.AddEffect(nextEffect, DSL.Direct(GetAbilityStateReference(effect)), source, center, DSL.Sum(DSL.TurnsFromRounds(1), DSL.One))
            : DSL.Nothing();
        return DSL.If(center, attack + GetRemoveEffectBehaviour(effect) + next);
    }
}
