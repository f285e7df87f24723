using KalnCore;

namespace KalnBattle;

/// <summary>Rolls on in a straight line, harder with every tile, through all whom it can push out of the way.</summary>
public sealed class UnstoppableMomentumReworkedAbility() : AActiveAbility(
    new(
        false, TargetingRange.AdjacentOnly, RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.TargetTileIsFreeOrEnemy | TargetingRule.AllowSteppableUnit | TargetingRule.CasterCanMove),
    AbilityAttackType.Others)
{
    public const int MAX_TILES_IN_LINE = 10;

    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => amountOfTimesAlreadyUsed == 0;

    public TargetsSelector GetAllTilesInLine() => DSL.Cache(
        DSL.First(DSL.TilesBehindInLine(DSL.CasterTile, DSL.Target, new(untilBlocker: true, changePositionPerTile: true)), MAX_TILES_IN_LINE));

    public AbilityTrigger CanContinue(ITargetsSelector nextTile)
    {
        var unit = DSL.Units(nextTile, unique: true);
        return DSL.HasUnit(unit) & DSL.CanBeDisplaced(unit) | DSL.IsCanAddUnit(nextTile);
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var start = entities.Caster.GetMainTile(State);
        var startVector = DSL.VectorFromAdjacentTo(DSL.Get(start), DSL.Get(entities.Target));
        var line = GetAllTilesInLine().Select(entities);
        for (int i = 0; i < line.Count && ExecuteBehaviourStep(abilityState, entities, startVector, line[i], i); i++) { }
    }

    /// <returns>Whether the caster stands on the tile now and can go on.</returns>
    bool ExecuteBehaviourStep(AbilityState abilityState, AbilityEntities entities, IVectorFormula startVector, IEntity targetTile, int traversedSteps)
    {
        var caster = entities.Caster;
        if (caster.IsDead(State) || !targetTile.IsWalkable() || caster.GetMainTile(State)?.IsNeighbourOf(targetTile) != true) return false;
        if (targetTile.IsEmptyOrSteppable(State)) return Move(caster, targetTile);

        RemoveJustSummonedEffect(targetTile, entities);
        var victims = DSL.Get([.. DSL.Enemies(DSL.Caster, DSL.Units(DSL.Get(targetTile), unique: true)).Select(entities)]);
        Attack(victims, abilityState, entities, traversedSteps);
        SuppressOrStun(victims, entities);
        if (Push(targetTile, entities, startVector)) return true;
        return caster.IsAlive(State) && targetTile.IsEmptyOrSteppable(State) && Move(caster, targetTile);
    }

    bool Move(IEntity caster, IEntity tile)
    {
        if (!tile.CanAddUnit(State, allowSteppable: true, allowTemporaryTile: false, allowAnyUnit: false)) return false;
        Execute(DSL.InvalidateCaches() & DSL.MoveUnit(DSL.Get(caster), DSL.Get(tile)), new());
        return true;
    }

    void RemoveJustSummonedEffect(IEntity tile, AbilityEntities entities) =>
        Execute(DSL.RemoveEffect(DSL.Units(DSL.Get(tile), unique: true), EffectType.TwyrraOstelle_JustSummonedEffect), entities);

    void Attack(TargetsSelector target, AbilityState abilityState, AbilityEntities entities, int traversedSteps)
    {
        var momentum = DSL.Multiply(Variable(Var.extraDmg, abilityState), DSL.Direct(traversedSteps));
        Execute(Strike(target, DSL.Sum(MinMaxDamage(abilityState), momentum)), entities);
    }

    void SuppressOrStun(TargetsSelector target, AbilityEntities entities) => Execute(
        DSL.If(
            DSL.CanBeDisplaced(target),
            DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Owner, target, DSL.TurnsFromRounds(Constant(Const.effectTurns_2))),
            DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.Owner, target, DSL.TurnsFromRounds(Constant(Const.effectTurns)))),
        entities);

    /// <summary>Out of the way, to the side if there is room. Who cannot go anywhere changes places with the caster.</summary>
    /// <returns>Whether they changed places.</returns>
    bool Push(IEntity targetTile, AbilityEntities entities, IVectorFormula startVector)
    {
        if (targetTile.IsEmptyOrSteppable(State) || targetTile.GetUnit(State) is not { } unit || !unit.IsDisplaceable()) return false;
        var tile = DSL.Get(targetTile);
        var candidates = DSL.Randomize(Towards(RelativeDirection.ForwardRight) + Towards(RelativeDirection.ForwardLeft))
            + DSL.Randomize(Towards(RelativeDirection.BackwardRight) + Towards(RelativeDirection.BackwardLeft)) + Towards(RelativeDirection.Forward);
        if ((candidates & DSL.CanAddUnit(DSL.AdjacentTiles(tile))).SelectFirst(entities) is { } free)
        {
            Execute(DSL.PushToPrioritizedTiles(DSL.Caster, DSL.Get(unit), DSL.Get(free), knockbackDamage: true), entities);
            return false;
        }
        if (unit.GetMainTile(State)?.IsTemporary() != false) return false;
        Execute(DSL.SwitchPosition(DSL.Caster, DSL.Get(unit)), entities);
        return true;

        TargetsSelector Towards(RelativeDirection direction) =>
            DSL.TilesInPath(new(tile, startVector, [new() { Direction = direction, AddToPath = true }], IncludeStartTile: false));
    }
}
