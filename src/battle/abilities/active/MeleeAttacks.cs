/*
 * Holds melee attacks that add something to the blow: a step, a taunt, further targets, further
 * strikes or a price in health. ExecuteBehaviour describes the attack with DSL selectors and
 * formulas and runs it with Execute, or with ExecuteAtomic where several strikes must count as one
 * action. Selectors are descriptions that are resolved during execution, so the order of steps
 * decides what they find, and Cache pins a choice that later steps must share.
 */
namespace KalnBattle;

// Attacks on an enemy next to the caster.

/// <summary>Attacks, and steps to where enemies who shoot are near.</summary>
public sealed class DevoutPushAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Scores the tiles for the step after the attack. The movement AI makes the choice, not the
    /// player.
    /// </summary>
    private readonly UtilityDefinition _pushDefinition = new(UtilityType.DevoutPush_AdjacentRangedEnemies);

    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;

    /// <summary>
    /// The step comes last, so it is judged on the board as the attack left it.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType)
        + DSL.Kill(DSL.Owner, DSL.DeadUnits(DSL.TargetTiles))
        + DSL.PerformAIMovement(DSL.Caster, DSL.One, _pushDefinition),
        entities);
}

/// <summary>The enemy cannot turn to others any more.</summary>
public sealed class HolyDuelAbility() : AActiveAbility(
    new(TargetingOptions.BremMeleeAttackOptions, TargetingRule.TargetIsNotAnObject), AbilityAttackType.DirectTargetAttack)
{
    public override AttackRangeType GetAttackRangeType() => AttackRangeType.Normal;

    /// <summary>
    /// The taunt is given no duration. The attack is told to skip the end-of-turn flag, since it is
    /// only a part of this ability.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddBondToCaster(EffectType.HolyDuel_Taunt, DSL.Target)
        & DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true }),
        entities);
}

/// <summary>Wears out the target's armour, and all enemies around it.</summary>
public sealed class HeraldOfTheApocalypseAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        // The centre is included, so the target suffers the battle fatigue as well as its
        // neighbours.
        var around = DSL.Enemies(DSL.Owner, DSL.SurroundingUnits(DSL.Target, Constant(Const.range), unique: true, includeCenter: true));
        // The config holds the reduction as a positive number, so it is negated for the stat
        // modifier: 20 becomes -20 armour. It follows the strike, which therefore still meets the
        // old armour.
        Execute(
            Strike(DSL.Target, MinMaxDamage(abilityState))
            + DSL.AddStaticStatModifierEffect(
                DSL.Target, EffectType.HeraldOfTheApocalypse_ArmorReduction, StatType.FixedArmor,
                DSL.Negative(Variable(Var.armorReduction, abilityState)))
            + DSL.TriggerAbility(around, TriggeredAbilityType.BattleFatigue, DSL.Actor, DSL.Caster, DSL.Target),
            entities);
    }
}

/// <summary>Costs the caster a part of its health, and leaves it free to act on.</summary>
public sealed class SkarvelVrazzAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Reports the ability as not used. Together with EndsTurn being false, this lets the caster go
    /// on acting.
    /// </summary>
    public override bool ActiveAbilityIsUsed(IEntity caster) => false;
    public override IAbilityTrigger EndsTurn() => DSL.False;

    /// <summary>The target's friends that stand next to both.</summary>
    public TargetsSelector GetAdjacentTargets() => DSL.AdjacentUnits(DSL.CasterTile, unique: true) & DSL.AdjacentFriends(DSL.Target, unique: true);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var profile = GetDamageProfileOrDefault(DamageProfileType.Physical);
        // Both strikes share one atomic group and one profile. The neighbours are an intersection:
        // a friend of the target that does not also touch the caster is spared.
        ExecuteAtomic(
            Strike(DSL.Target, MinMaxDamage(abilityState), profile: profile) & Strike(GetAdjacentTargets(), MinMaxDamage(abilityState), profile: profile),
            entities, GroupType.Ability_AtomicGroup);
        // Worked out after the strikes, as a share of the health the caster has then. With 200
        // health and 10 percent the price is 20.
        var price = DSL.PercentageOf(DSL.StatAmount(DSL.Caster, StatType.Health), Constant(Const.hpPct));
        Execute(DSL.ChangeStat(DSL.Caster, new(StatType.Health, StatPart.Current), ChangeStatMode.Remove, price), entities);
    }
}

/// <summary>Three strikes with three weapons. When the target falls, the next one goes to another enemy, the last even to one farther off.</summary>
public sealed class SlayMaimSearAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public IAmountFormula GetFirstAttackDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);
    public DamageProfileType GetFirstAttackDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Piercing);
    public IAmountFormula GetFirstAttackHits() => Constant(Const.nrOfHits);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var damage = MinMaxDamage2(abilityState);
        // Who was struck second must be known when the third strike asks whether it lives.
        var second = DSL.Cache(GetNextTarget(DSL.Target, DSL.AdjacentEnemies(DSL.Caster, unique: true), damage), matchAbilityEntities: false);
        // The third strike may reach beyond the neighbours, but only to enemies that the caster
        // can see.
        var inRange = DSL.Unobscured(DSL.Caster, DSL.SurroundingEnemies(DSL.Caster, Constant(Const.range), unique: true));
        // Each strike is paired with its own target. If the first kills A and the second is moved
        // to B, the third stays on B while B lives, and otherwise looks through the wider circle.
        ExecuteAtomic(
            DSL.DynamicAttackSeries(
                DSL.Caster,
                DSL.Target, Attack(GetFirstAttackDamage(abilityState, isPrediction: false), GetFirstAttackDamageProfile(), GetFirstAttackHits()),
                second, Attack(damage, GetDamageProfile2OrDefault(DamageProfileType.Chain), Constant(Const.nrOfHits_2)),
                GetNextTarget(second, inRange, damage),
                Attack(MinMaxDamage3(abilityState), GetDamageProfile3OrDefault(DamageProfileType.Plasma), Constant(Const.nrOfHits_3))),
            entities, GroupType.Ability_AtomicGroup);
    }

    /// <summary>
    /// Names no target of its own: ActiveTarget is filled in by the series, so the same group
    /// serves all three strikes.
    /// </summary>
    private AbilityBehaviour Attack(IAmountFormula damage, DamageProfileType profile, IAmountFormula hits) => DSL.Group(
        DSL.AttackDamage(DSL.Caster, DSL.ActiveTarget, damage, DSL.Direct(profile), hits, AbilityType), DSL.ActiveTarget, GroupType.Ability_Attack);

    /// <summary>
    /// Stays with the previous target while it lives. Otherwise it takes the best-ranked candidate,
    /// and with none left it falls back to the previous one, so the result is not empty because
    /// nobody is near.
    /// </summary>
    private TargetsSelector GetNextTarget(TargetsSelector previous, TargetsSelector candidates, IAmountFormula damage)
    {
        // Objects and steppable units are considered only when nothing else is left.
        var worthwhile = DSL.Filter(candidates, !DSL.IsObjectOrSteppable(DSL.ActiveTarget)).Otherwise(candidates);
        var ranked = DSL.SortUnitsByDamageUtility(worthwhile, DSL.Caster, AbilityType, new UtilityDefinition(UtilityType.Damage), damage);
        return DSL.If(DSL.IsAlive(previous), previous, DSL.First(ranked, 1).Otherwise(previous));
    }
}

/// <summary>Goes from enemy to enemy where nobody can reach it, and lands beside the last of them.</summary>
public sealed class KissOfDeathAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities)
    {
        var attacked = DSL.UnitsAttackedThisTurn(DSL.Caster);
        // Tries the tiles beside the last enemy struck, then two fallbacks, ending with the
        // original target. The selectors are built before the chain but must be resolved after it,
        // when the attacked units are known.
        var landing = FreeTilesBeside(DSL.Last(attacked)).Otherwise(FreeTilesBeside(DSL.AtIndex(attacked, 1))).Otherwise(FreeTilesBeside(DSL.Target));
        // The caster becomes untargetable first and loses this only after the move, so it is
        // covered through the whole chain. The next enemy is sought beside the last one struck,
        // and is chosen before that blow lands, so a death does not break the chain. Flying keeps
        // units in between from blocking the way.
        ExecuteAtomic(
            AddEffect(EffectType.Untargetable, DSL.Caster)
            & DSL.ChainAttackDamage(
                DSL.Target, struck => DSL.AdjacentEnemies(DSL.Caster, DSL.Last(struck), unique: true), Variable(Var.maxAdjacentTargets, abilityState),
                DmgDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.DirectDamage), DSL.Direct(GetHits()), AbilityType,
                chainOptions: new() { SelectNextTargetBeforeExecutingTheLast = true })
            & DSL.MoveUnit(
                DSL.Caster, DSL.First(DSL.SortTilesByUtility(landing, DSL.Caster, UtilityType.Tile), 1),
                new() { OverridePathfinderType = PathfinderType.Fly })
            & DSL.RemoveEffect(DSL.Caster, EffectType.Untargetable),
            entities, GroupType.Ability_AtomicGroup);
    }

    /// <summary>
    /// The caster's own tiles are left out, so the landing is a real move.
    /// </summary>
    private TargetsSelector FreeTilesBeside(ITargetsSelector unit) => DSL.CanAddUnit(DSL.AdjacentTiles(unit)) - DSL.CasterTiles;
}

/// <summary>Strikes the harder, the more turns the caster has spent attacking.</summary>
public sealed class MartialInspirationAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// No number of earlier uses rules out another.
    /// </summary>
    public override bool CanStillBeUsed(IEntity caster, int amountOfTimesAlreadyUsed) => true;

    /// <summary>
    /// The effect is listed before the strike, and the strike carries only the base range: the
    /// bonus belongs to the effect.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        AddEffect(EffectType.MartialInspiration_ExtraDamage, DSL.Caster, DSL.One) & Strike(DSL.Target, MinMaxDamage(abilityState)), entities);

    /// <summary>
    /// Shows the percentage as the effect itself computes it, so that text and bonus agree.
    /// </summary>
    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => new()
    {
        { AbilityLocaParamType.extraDmgPctCurrent, MartialInspiration_ExtraDamageEffect.GetBuffPct(DSL, Config, abilityState).Calculate(entities) },
    };
}

/// <summary>Mows down the target and its friends next to it.</summary>
public sealed class ReapingScytheAbility() : AActiveAbility(TargetingOptions.BremMeleeAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// Only units on the target's side are added, so the caster's own friends beside the target are
    /// spared. With two such neighbours, three units are struck.
    /// </summary>
    public TargetsSelector GetDamageTargetsSelector() => DSL.Target + DSL.AdjacentFriends(DSL.Target, unique: true);
    public IAmountFormula GetDamage(AbilityState abilityState, bool isPrediction) => MinMaxDamage(abilityState, isPrediction);

    /// <summary>
    /// All of them are struck with the same damage range and profile; the target gets no extra
    /// share. Chain is used when the config names no profile.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        Strike(GetDamageTargetsSelector(), GetDamage(abilityState, isPrediction: false), profile: GetDamageProfileOrDefault(DamageProfileType.Chain)),
        entities);
}
