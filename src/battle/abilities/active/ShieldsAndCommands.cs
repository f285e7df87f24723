/*
 * A set of independent abilities, each joining a targeting rule with a behaviour. Classes based on
 * ADeprecatedActiveAbility return one composed behaviour from CreateBehaviour, while the others
 * call Execute themselves. Some refine their targeting with a dynamic check, in which None means
 * no objection. Where a behaviour consumes what it measures, such as fire or ice, the order of its
 * steps matters, and selectors that several steps share are cached.
 */
namespace KalnBattle;

// Abilities of the older roster that change their caster, heal, or command others.

/// <summary>Hits as hard as configured, and as others have added to it.</summary>
public sealed class BarkBlastAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetIsEnemy), AbilityAttackType.Others)
{
    /// <summary>
    /// The level value plus whatever modification the caster carries for extraDmg: 4 from the level
    /// and 2 added make 6. The sum is worked out before Execute, so later changes don't affect this
    /// hit.
    /// </summary>
    public int GetDamageAmount(IEntity caster, AbilityState abilityState) =>
        Config.GetVariableForLevel(Var.dmg, abilityState) + caster.GetAbilityStatModification(Var.extraDmg);

    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) =>
        Execute(HitWithAbility(DSL.Target, DSL.Get(GetDamageAmount(entities.Caster, abilityState)), DamageType.Physical), entities);
}

/// <summary>The target must deal with the caster first, which attacks it at once.</summary>
public sealed class DuelAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    /// <summary>
    /// The bond is listed before the attack, so the target is already bound to the caster when it
    /// is hit.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.AddBondEffect(EffectType.Duel_Taunt, AbilityStateReference, DSL.Caster, DSL.Target, DSL.Caster)
        & DSL.UseNormalAttack(DSL.Caster, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true });
}

/// <summary>Marks the target, whom a friend next to it attacks.</summary>
public sealed class EnemyOfTheCrownAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    /// <summary>
    /// The caster is taken out because it may stand next to the target too, and the order is meant
    /// for someone else. The result can be empty, in which case the target is still marked but
    /// nobody is there to attack.
    /// </summary>
    public TargetsSelector AbleFriends() =>
        DSL.UnitsWhoCanAttack(DSL.Friends(DSL.Caster, DSL.AdjacentUnits(DSL.Target, unique: true)) - DSL.Caster, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Cached so that the random pick is made once; evaluated again, it could name a different
        // friend.
        var attacker = DSL.Cache(DSL.PickRandomly(AbleFriends(), 1), matchAbilityEntities: false);
        return DSL.AddEffect(EffectType.Marked, AbilityStateReference, DSL.Target)
            & DSL.UseNormalAttack(attacker, DSL.Target, AbilityType, options: new() { SkipEndTurnFlag = true });
    }
}

/// <summary>Turns the fires around the caster, and the armour of enemies, into a shield.</summary>
public sealed class FlameShieldAbility() : ADeprecatedActiveAbility(
    new(
        true, TargetingRange.CustomRange(Radius), RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.AddCasterIfMatchesDynamicRule | TargetingRule.TargetIsEnemy),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Shared by the targeting range and TilesInRadius, so both cover the same area. It has to be a
    /// constant or static, as the arguments of the base constructor can't read instance members.
    /// </summary>
    private const int Radius = 2;

    private static readonly EffectType[] _fire = [EffectType.Fire];

    public int HpForArmor() => Config.GetNumberConstant(Const.hpForArmor);
    public int ArmorToSteal(AbilityState abilityState) => Config.GetVariableForLevel(Var.armorToSteal, abilityState);
    public TargetsSelector TilesInRadius() => DSL.SurroundingTiles(DSL.CasterTile, includeCenter: true, Radius);
    public TargetsSelector FireTilesInRadius() => DSL.EntitiesWithEffects(TilesInRadius(), _fire);
    public IAmountFormula FireTilesAmountInRadius() => DSL.Count(FireTilesInRadius());
    /// <summary>
    /// 3 burning tiles at 5 hpForFire each give a shield of 15.
    /// </summary>
    public IAmountFormula ShieldHpFromFire(AbilityState abilityState) => DSL.Multiply(FireTilesAmountInRadius(), Variable(Var.hpForFire, abilityState));

    public TargetsSelector EnemiesInRadiusWithArmor() => DSL.UnitsWithStatBiggerThan(
        DSL.Enemies(DSL.Caster, DSL.Units(TilesInRadius(), unique: true)), StatType.Armor, StatPart.Current, DSL.Zero);

    /// <summary>
    /// A target with no armour left is refused, as there is nothing to steal. A null target gives
    /// null == 0, which is false, and so raises no objection.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.GetStat(StatType.Armor, StatPart.Current) == 0 ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    /// <summary>
    /// Either source of shield is enough: one burning tile, or one enemy in the radius with armour.
    /// The entities need no target, since both selectors start from the caster.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidCasterReason(IEntity caster, List<IEntity> casterTiles)
    {
        var entities = new AbilityEntities(caster: caster, actor: caster, casterTiles: casterTiles);
        return FireTilesInRadius().Count(entities) > 0 || EnemiesInRadiusWithArmor().Count(entities) > 0
            ? TargetingRule.None
            : TargetingRule.CasterMatchesDynamicRule;
    }

    /// <summary>
    /// Fire is removed last because the first shield is counted from the burning tiles; putting
    /// them out earlier would leave nothing to count.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Read once and captured by the conversion below, which turns stolen armour into shield
        // health: 3 armour at 2 hpForArmor become 6.
        int hpForArmor = HpForArmor();
        return DSL.CreateShield(DSL.Caster, ShieldHpFromFire(abilityState), friendly: true)
            & DSL.StealArmorToShield(
                DSL.Caster, [DSL.Caster], EnemiesInRadiusWithArmor(), DSL.Direct(ArmorToSteal(abilityState)), ActiveAbilityType.FlameShield,
                armor => armor * hpForArmor)
            & DSL.RemoveEffect(FireTilesInRadius(), EffectType.Fire);
    }
}

/// <summary>Strikes a last time as a living being, and fights on as a spirit.</summary>
public sealed class ForHonorAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.DirectTargetAttack)
{
    public int DamageAmount(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);

    /// <summary>
    /// The hit comes first, dealt with the configured damage before the caster's stats are
    /// replaced. SpiritBlades is triggered next and removed only in the last step. The same health
    /// and armour formulas fill both the maximum and the current part, so the spirit starts with
    /// full values.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var (health, armor) = (Variable(Var.summonHp, abilityState), Variable(Var.summonArmor, abilityState));
        return Hit(DSL.Target, DSL.Direct(DamageAmount(abilityState)))
            & DSL.TriggerAbility(DSL.Caster, TriggeredAbilityType.SpiritBlades, DSL.Caster, DSL.Caster, DSL.None(), DSL.CasterTile)
            & Set(StatType.Health, StatPart.Maximum, health) & Set(StatType.Health, StatPart.Current, health)
            & Set(StatType.Armor, StatPart.Maximum, armor) & Set(StatType.Armor, StatPart.Current, armor)
            & Set(StatType.Attack, StatPart.Current, Variable(Var.summonDmg, abilityState))
            & Set(StatType.DamageType, StatPart.Current, DSL.Direct((int)DamageType.Magical))
            & DSL.AddTrait(DSL.Caster, UnitTrait.Summon, isTemporary: false)
            & DSL.RemoveTriggeredAbility(DSL.Caster, TriggeredAbilityType.SpiritBlades);

        // Overwrites the caster's stat instead of adding to it: an Attack of 9 set to 6 becomes 6.
        AbilityBehaviour Set(StatType type, StatPart part, IAmountFormula amount) =>
            DSL.ChangeStat(DSL.Caster, new(type, part), ChangeStatMode.Set, amount);
    }
}

/// <summary>Takes up the ice around: each tile of it gives health and damage.</summary>
public sealed class IceAssemblyAbility() : ADeprecatedActiveAbility(TargetingOptions.KalnNormalAttackOptions, AbilityAttackType.Others)
{
    private readonly EffectType[] _removableEffectTypes = [EffectType.Ice];

    /// <summary>
    /// Cached because the tiles are read several times and the ice on them is removed in the end.
    /// One selector has to serve the whole cast.
    /// </summary>
    public TargetsSelector IceTilesInRange() => DSL.Cache(
        DSL.EntitiesWithEffects(DSL.SurroundingTiles(DSL.CasterTile, includeCenter: true, Constant(Const.iceRange)), _removableEffectTypes));

    public IAmountFormula HealthAmount(AbilityState abilityState, IAmountFormula amountOfIceTiles) =>
        DSL.Multiply(Variable(Var.extraHp, abilityState), amountOfIceTiles);

    /// <summary>
    /// The caller supplies the tile count and chooses between a drawn and an average base. A base
    /// of 5 with 2 extraDmg and 3 tiles gives 5 + 2 * 3 = 11.
    /// </summary>
    public IAmountFormula AttackAmount(AbilityState abilityState, IAmountFormula amountOfIceTiles, bool random) => DSL.Sum(
        random ? MinMaxBaseDamage(abilityState) : MinMaxBaseDamageAverage(abilityState),
        DSL.Multiply(Variable(Var.extraDmg, abilityState), amountOfIceTiles));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // Called once, so that healing, damage and removal all work on the same tiles. Separate
        // calls would each have their own cache, and a late one could miss ice that is already
        // gone.
        var ice = IceTilesInRange();
        return DSL.AddHealth(DSL.Caster, HealthAmount(abilityState, DSL.Count(ice)))
            & HitWithAbility(DSL.Target, AttackAmount(abilityState, DSL.Count(ice), random: true), DamageType.Magical)
            & DSL.RemoveEffect(ice, EffectType.Ice);
    }
}

/// <summary>Summoned friends act once more, stronger, and then die.</summary>
public sealed class KillCommandAbility() : ADeprecatedActiveAbility(
    new(
        true, TargetingRange.FromConfig, RangedBool.False,
        TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly | TargetingRule.TargetIsSummon),
    AbilityAttackType.Others)
{
    /// <summary>Those that no enemy shields from commands.</summary>
    public TargetsSelector FriendlySummonsOnBoard()
    {
        // Leaves out the centre, then drops friends under an enemy shield and keeps those with the
        // Summon trait.
        var friends = DSL.Friends(DSL.Caster, DSL.SurroundingUnits(DSL.CasterTile, Constant(Const.range), unique: true, includeCenter: false));
        return DSL.UnitsWithTrait(friends - DSL.UnitsWithShield(friends, friendly: false), UnitTrait.Summon);
    }

    /// <summary>
    /// Applies the selector's shield rule to a single target, so a summon that the command would
    /// pass over can't be chosen. A null target is not refused here.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.HasEnemyShield() == true ? TargetingRule.TargetMatchesDynamicRule : TargetingRule.None;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        // The list is fixed before anyone acts, as the summons may move during their action.
        // Without the cache, one that walked out of range could escape the kill, and another that
        // came into range could die without having acted.
        var summons = DSL.Cache(FriendlySummonsOnBoard());
        // The bonus has to come before the action to have any effect on it, and the kill after it.
        return DSL.AddStaticStatModifierEffect(summons, EffectType.KillCommand_ExtraDmg, StatType.Attack, DmgDamage(abilityState))
            & DSL.PerformAIAction(summons, actAsAGroup: true, forced: true)
            & DSL.Kill(DSL.Caster, summons, KillUnitBehaviourOptions.ForDirectKill());
    }
}

/// <summary>Takes health from the target for the caster's skeletons, and the rest for the caster.</summary>
public sealed class LifeStealAbility() : ADeprecatedActiveAbility(
    TargetingOptions.CustomKalnNormalAttackOptions(TargetingRule.TargetMatchesDynamicRule), AbilityAttackType.Others)
{
    public int HpToSteal(AbilityState abilityState) => Config.GetVariableForLevel(Var.hpToSteal, abilityState);

    /// <summary>
    /// Without configured ids the list is empty, no unit matches, and the caster is the only
    /// receiver.
    /// </summary>
    public TargetsSelector FriendlySkeletons() =>
        DSL.UnitsWithIds(DSL.Cache(DSL.Friends(DSL.Caster, DSL.AllAliveUnits())), Config.GetStringArrayConstant(Const.unitId) ?? []);

    /// <summary>
    /// Refuses a target that has nothing to steal; a missing target passes.
    /// </summary>
    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target == null || AttackQuery.EntityCanBeStolenFrom(target) ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;

    /// <summary>
    /// The order of receivers matters: skeletons are filled up before the caster. If 10 health is
    /// taken and the skeletons lack 7, 3 are left for the caster.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) => DSL.StealHealth(
        DSL.Caster, [FriendlySkeletons(), DSL.Caster], DSL.Target, StatAddMode.FillUp, DSL.Direct(HpToSteal(abilityState)), ActiveAbilityType.LifeSteal);
}

/// <summary>Lifts darkness around the caster, heals friends there, and hurts enemies of darkness.</summary>
public sealed class MassHealAbility() : ADeprecatedActiveAbility(
    new(true, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.CasterIsPossibleTarget),
    AbilityAttackType.Others)
{
    /// <summary>
    /// Adds the caster's own tile, so the caster can be healed and its tile cleared of darkness
    /// too.
    /// </summary>
    public TargetsSelector TileTargets() => DSL.AdjacentTiles(DSL.CasterTile) + DSL.CasterTile;
    public TargetsSelector HealTargets() => DSL.Friends(DSL.Caster, DSL.Units(TileTargets(), unique: true));

    public TargetsSelector AttackTargets() =>
        DSL.UnitsWithAffinity(DSL.Enemies(DSL.Caster, DSL.Units(TileTargets(), unique: true)), UnitAffinity.Black);

    public IAmountFormula HealAmount(AbilityState abilityState) => Variable(Var.hpToHeal, abilityState);
    /// <summary>
    /// An average for display or estimates; the cast itself draws from MinMaxDamage.
    /// </summary>
    public IAmountFormula DmgAmount(AbilityState abilityState) => MinMaxDamageAverage(abilityState);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles)
    {
        // A friend counts if it can be healed, with removable effects taken into account, and an
        // enemy only if it has the Black affinity. These are the two groups that HealTargets and
        // AttackTargets pick out.
        bool isValid = target.IsFriend(caster, State)
            ? AttackQuery.EntityCanBeHealed(target, HealScope.Unit, removeEffects: true)
            : target.IsEnemy(caster, State) && target.HasAffinity(UnitAffinity.Black);
        return isValid ? TargetingRule.None : TargetingRule.TargetMatchesDynamicRule;
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState) =>
        DSL.RemoveEffect(TileTargets(), EffectType.Darkness)
        & DSL.Heal(DSL.Caster, HealTargets(), HealAmount(abilityState))
        & HitWithAbility(AttackTargets(), MinMaxDamage(abilityState), DamageType.Magical);
}

/// <summary>The caster climbs into an empty suit and becomes a machine.</summary>
public sealed class MechRepairAbility() : AActiveAbility(
    new(false, TargetingRange.AdjacentOnly, RangedBool.False, TargetingRule.TargetMatchesDynamicRule | TargetingRule.TargetIsFriendly),
    AbilityAttackType.Others)
{
    public string MechSuitUnitId() => Config.GetStringConstant(Const.unitId);

    protected override TargetingRule GetDynamicInvalidTargetReason(IEntity caster, List<IEntity> casterTiles, IEntity? target, List<IEntity> targetTiles) =>
        target?.GetUnitId() == MechSuitUnitId() ? TargetingRule.None : TargetingRule.ValidRequest;

    /// <summary>
    /// The suit is killed first to free its place, and the caster then moves to the target's tiles,
    /// since the target itself is dead by then. MechRepair is removed, so the new machine can't
    /// repeat the change, and both new abilities take over the current abilityState. All steps form
    /// one atomic group, which keeps the half-changed caster from being handled as a result of its
    /// own.
    /// </summary>
    protected override void ExecuteBehaviour(AbilityState abilityState, AbilityEntities entities) => Execute(
        DSL.AtomicGroup(
            GroupType.MechRepair,
            DSL.Kill(DSL.Caster, DSL.Target, KillUnitBehaviourOptions.ForDirectKill())
            & DSL.MoveUnit(DSL.Caster, DSL.TargetTiles)
            & DSL.ChangeStat(DSL.Caster, new(StatType.Health, StatPart.Initial), ChangeStatMode.Set, Variable(Var.hp, abilityState))
            & DSL.AddTrait(DSL.Caster, UnitTrait.Mechanical, isTemporary: false)
            & DSL.AddTrait(DSL.Caster, UnitTrait.Hulking, isTemporary: false)
            & DSL.RemoveActiveAbility(DSL.Caster, ActiveAbilityType.MechRepair)
            & DSL.AddActiveAbility(DSL.Caster, ActiveAbilityType.RocketBarrage, abilityState)
            & DSL.AddTriggeredAbility(DSL.Caster, TriggeredAbilityType.EjectEject, abilityState)),
        entities);
}
