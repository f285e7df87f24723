/*
 * Builds up, spreads and collects the level of the MachineVengeance effect, which is the state
 * these abilities share. ArcScourgeAbility raises it on the caster for each machine its arc
 * passes, InvocationOfMachineVengeanceAbility raises it on the friendly machines, and
 * SolarAtomizerAbility moves it from friends to the caster. The first and the last add up their
 * gains in persistent data during a use and set that sum to zero at the end, so that the next use
 * starts from nothing.
 */
namespace KalnBattle;

// Machines gather a thirst for revenge, which has levels, and spend it.

/// <summary>An arc that jumps from machine to machine, or to enemies. Every machine that it passes makes the caster thirst more.</summary>
public sealed class ArcScourgeAbility() : AActiveAbility(
    new(
        false, TargetingRange.FromConfig, RangedBool.False,
        TargetingRule.TargetIsEnemy | TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterMatchesDynamicRule),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Key of the running sum, which is stored under the ability type and the caster.
    /// </summary>
    private const string Gathered = "EffectLevel";

    public override IAbilityTrigger EndsTurn() => DSL.No;
    /// <summary>
    /// The ability never reports itself as used and never ends the turn, so the limit of one use
    /// per turn rests on GetDynamicInvalidCasterReason.
    /// </summary>
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;
    public IAmountFormula GetDamage(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles)
    {
        // The limit itself is already too much: with effectLevel_2 at 5, a caster at level 4 may
        // use the ability and one at 5 may not.
        if (caster.GetOwnedEffect(State, EffectType.MachineVengeance) is { } vengeance
            && vengeance.GetEffectLevel() >= Config.GetNumberConstant(Const.effectLevel_2))
            return TargetingRule.CasterMatchesDynamicRule;
        // Null if the ability has not been used yet, which equals no turn number and so lets the
        // caster pass.
        var lastTurnUsed = caster.GetComponent<ActiveAbilityComponent>().GetActive(ActiveAbilityType.ArcScourge)?.LastTurnUsed;
        return lastTurnUsed == State.GetMatchTurn().GetAmountOfTurnsEnded(0) ? TargetingRule.AlreadyUseThisTurn : TargetingRule.None;
    }

    /// <summary>An enemy that is no machine needs another enemy or a machine beside it.</summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // A machine is a valid target even when it stands alone.
        if (target.IsUnit() && target.IsMechanical()) return TargetingRule.None;
        foreach (var unit in BattleQuery.GetAdjacentUnits(target))
            if (unit.IsEnemy(caster, State) || unit.IsMechanical())
                return TargetingRule.None;
        return TargetingRule.TargetMatchesDynamicRule;
    }

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        const EffectType vengeance = EffectType.MachineVengeance;
        var charge = DSL.AddPersistentData(AbilityType, DSL.Caster, DSL.Get(Gathered), Constant(Const.effectLevel));
        // An enemy machine is struck, stunned and adds charge; another enemy is only struck; a
        // friendly machine adds charge and takes no damage. With effectLevel 1, an arc through an
        // enemy machine, a friendly machine and an enemy that is no machine gathers 2.
        var strike = DSL.If(
            DSL.AreEnemies(DSL.Caster, DSL.ActiveTarget),
            Strike(DSL.ActiveTarget, MinMaxDamage(abilityState))
            + DSL.If(DSL.IsMechanical(DSL.ActiveTarget), DSL.AddEffect(EffectType.Stunned, AbilityStateReference, DSL.ActiveTarget) + charge),
            charge + DSL.Inform(TagKey.Custom_Unit_Id, DSL.ActiveTarget));
        // A formula that is read when its step runs, so it includes what the chain has added by
        // then. The reset to zero must therefore stay behind the steps that use it.
        var gathered = DSL.GetPersistentData(AbilityType, DSL.Caster, Gathered);
        ExecuteAtomic(
            DSL.ChainBehaviour(
                DSL.Target, JumpTargets, Constant(Const.maxAdjacentTargets), strike,
                new ChainBehaviourOptions { SelectNextTargetBeforeExecutingTheLast = true })
            + DSL.If(
                DSL.HasEffect(DSL.Caster, vengeance), DSL.IncreaseEffectLevel(DSL.Caster, vengeance, gathered),
                DSL.AddEffect(vengeance, AbilityStateReference, DSL.Caster, DSL.Caster, new AddEffectBehaviourOptions { StartLevel = gathered }))
            + DSL.SetPersistentData(AbilityType, DSL.Caster, Gathered, DSL.Zero),
            entities, GroupType.Ability_AtomicGroup);
    }

    private TargetsSelector JumpTargets(TargetsSelector struck)
    {
        // Looks beside all the struck units it is given, not only the last. The caster is taken
        // out so that the arc does not turn back on it.
        var near = DSL.UnitsWithoutTraits(DSL.AdjacentUnits(struck, unique: true) - DSL.Caster, [UnitTrait.Steppable, UnitTrait.Object]);
        // Enemies that are no machines are considered only when no machine is near.
        return DSL.UnitsWithTrait(near, UnitTrait.Mechanical).Otherwise(DSL.Enemies(DSL.Caster, near));
    }
}

/// <summary>Machines come from the edge of the board, and all friendly machines thirst for revenge.</summary>
public sealed class InvocationOfMachineVengeanceAbility() : AActiveAbility(
    new(true, TargetingRange.CasterOnly, RangedBool.False, TargetingRule.CasterIsPossibleTarget), AbilityAttackType.Others)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var isTaken = DSL.ConditionalAmount(DSL.HasTrait(DSL.Units(DSL.ActiveTarget, unique: true), UnitTrait.Steppable), DSL.One, DSL.Zero);
        var edge = DSL.SortByRow(DSL.CanAddUnit(DSL.AllTiles()), sameColumnIsRandom: true, isTaken, ascending: true);
        // Not limited to the spawned units: mechanical friends already on the board are included.
        var machines = DSL.MechanicalUnits(DSL.Friends(DSL.Caster, DSL.AllUnits()));
        // A machine that already has the effect gains levels: from 2 to 3 if effectLevel is 1.
        Execute(
            DSL.Spawn(
                DSL.Caster, DSL.First(edge, Variable(Var.nrOfSummons, abilityState)), Config.GetStringConstant(Const.unitId), SummonOptions(abilityState))
            & DSL.AddEffectOrIncreaseLevel(EffectType.MachineVengeance, AbilityStateReference, DSL.Owner, machines, Constant(Const.effectLevel)),
            entities);
    }
}

/// <summary>Takes all thirst for revenge from its friends and aims at two lines of tiles side by side. The shot follows.</summary>
public sealed class SolarAtomizerAbility() : AActiveAbility(
    new(
        false, TargetingRange.CustomRange(2), RangedBool.False,
        TargetingRule.TargetIsTile | TargetingRule.AllowSteppableUnit | TargetingRule.CasterHas3Tiles | TargetingRule.TargetMatchesDynamicRule),
    AbilityAttackType.Others)
{
    private const string Gathered = "AccumulatedEffectLevel";

    public TargetsSelector GetTargetTiles()
    {
        var around = DSL.AdjacentTiles(DSL.Target);
        // IsValidLineStartTile ensures that exactly one caster tile touches the target, so this
        // direction is unique.
        var direction = DSL.DirectionTo(around & DSL.CasterTiles, DSL.Target);
        var touching = DSL.Count(DSL.AdjacentTiles(DSL.ActiveTarget) & DSL.CasterTiles);
        // The second line starts on a neighbour of the target, chosen by how many caster tiles it
        // touches, and runs in the same direction as the first.
        var side = DSL.First(DSL.SortByFormula(around - DSL.CasterTiles, touching), 1);
        var settings = new TilesBehindInLineSettings(untilBlocker: true, changePositionPerTile: true);
        // The subtraction comes last and applies to the whole sum, so no caster tile is left in
        // either line.
        return DSL.Target + DSL.TilesBehindInLine(DSL.Target, direction, settings) + side + DSL.TilesBehindInLine(side, direction, settings) - DSL.CasterTiles;
    }

    /// <summary>It must touch the caster with one side only, or the line would have no direction.</summary>
    public bool IsValidLineStartTile(IList<IEntity> casterTiles, IEntity? target)
    {
        var touching = 0;
        foreach (var tile in BattleQuery.GetAdjacentTiles(target))
            if (casterTiles.Contains(tile)) touching++;
        return touching == 1;
    }

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        IsValidLineStartTile(casterTiles, target) ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        const EffectType vengeance = EffectType.MachineVengeance;
        // Leaves out the caster, whose own level stays and is added to. The cache keeps the set
        // stable while the effect by which it was selected is removed.
        var friends = DSL.Cache(DSL.EntitiesWithEffects(DSL.Friends(DSL.Caster, DSL.AllUnits()) - DSL.Caster, [vengeance]));
        var gathered = DSL.GetPersistentData(AbilityType, DSL.Caster, Gathered);
        // The levels must be read before the effect is removed. A friend at level 3 and a caster
        // at level 1 leave the caster at 4. If nothing was gathered, the caster's effect is not
        // touched, but both pending effects are still set.
        Execute(
            DSL.AddPersistentData(AbilityType, DSL.Caster, DSL.Get(Gathered), DSL.EffectLevel(DSL.EffectFromOwner(friends, vengeance)))
            & DSL.RemoveEffect(friends, vengeance)
            & DSL.If(
                DSL.AmountIsGreater(gathered, DSL.Zero), DSL.AddEffectOrIncreaseLevel(vengeance, AbilityStateReference, DSL.Caster, DSL.Caster, gathered))
            & DSL.SetPersistentData(AbilityType, DSL.Caster, Gathered, DSL.Zero)
            & AddEffect(EffectType.SolarAtomizer_PendingAttack, DSL.Caster) & AddEffect(EffectType.SolarAtomizer_PendingTarget, GetTargetTiles()),
            entities);
    }
}
