/*
 * The classes based on FiredPart have no triggers here; they only build the behaviour to run once
 * they are fired. Many find their victims through a pending effect: they give StrikeMarked that
 * effect, the tiles or units that have it, and a function that builds the attack from them. Others
 * take the mark off the caster themselves and then strike, or go straight for the target. Most
 * attacks are made under the ActiveAbilityType of the ability that aimed, not under the part's own
 * type, so keep that argument when copying one.
 */
namespace KalnBattle;

// The strikes of abilities that aim first and strike later, and of effects. Those who fire them tell who strikes whom.

/// <summary>Shoots every marked enemy, less hard whoever moved; marked machines need longer before they can do something again.</summary>
public sealed class HeavyRailRifle_AttackAbility : FiredPart
{
    public IAmountFormula GetAttackUnitHits() => Constant(Const.nrOfHits);
    public IAmountFormula GetBaseUnitDamageAmount(AbilityState abilityState) => MinMaxDamage(abilityState);
    public DamageProfileType GetAttackUnitDamageProfile() => GetDamageProfileOrDefault(DamageProfileType.Piercing);

    /// <summary>
    /// The reduction grows with each tile moved, and the bonus is then taken from what is left.
    /// With 20 percent per tile and a bonus of 25, base damage of 100 against a vehicle that moved
    /// 3 tiles becomes 40, then 50. After 5 tiles nothing is left.
    /// </summary>
    public IAmountFormula GetFinalUnitDamageAmount(AbilityState abilityState, TargetsSelector target)
    {
        var reduced = DSL.ReducedAmount(
            GetBaseUnitDamageAmount(abilityState), DSL.Multiply(Constant(Const.dmgPctReduction), DSL.TilesMovedLastTurn(target)));
        return DSL.IncreasedAmount(reduced, DSL.Sum(ExtraFor(UnitTrait.Vehicle), ExtraFor(UnitTrait.BigTarget)));

        // Asked once per trait and summed, so a big vehicle gets the percentage twice.
        IAmountFormula ExtraFor(UnitTrait trait) => DSL.ConditionalAmount(DSL.HasTrait(target, trait), Constant(Const.extraDmgPct));
    }

    public AbilityBehaviour GetAttackUnitBehaviour(AbilityState abilityState, TargetsSelector target)
    {
        var damage = GetFinalUnitDamageAmount(abilityState, target);
        // The amount itself is the condition: when movement has eaten up all the damage there is
        // no attack, only a message that the target is safe.
        return DSL.If(
            damage,
            DSL.AttackWithAbilityDamage(
                DSL.Caster, target, damage, DSL.Direct(GetAttackUnitDamageProfile()), GetAttackUnitHits(), ActiveAbilityType.HeavyRailRifle),
            DSL.Inform(TagKey.Damage_Safe_Target_Unit_Id, target));
    }

    /// <summary>
    /// The chance covers only the primary ability. The secondary one's cooldown grows without a
    /// roll, and by a constant of its own.
    /// </summary>
    public AbilityBehaviour GetAttackMachineBehaviour(AbilityState abilityState, TargetsSelector target) =>
        DSL.Maybe(
            DSL.ChangeCooldown(target, DSL.MachinePrimaryAbilityType(target), Constant(Const.cooldownIncrease_2)), Variable(Var.chance, abilityState))
        & DSL.ChangeCooldown(target, DSL.MachineSecondaryAbilityType(target), Constant(Const.cooldownIncrease));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Machines are not among the units, so they are added. Whoever has died since being marked
        // drops out here.
        var enemies = DSL.Enemies(DSL.Owner, DSL.AllAliveUnits() + DSL.AllAliveMachines(), UnitSelectionType.OnlyAlive);
        // Units are shot only if they can be targeted; whatever isn't a unit is treated as a
        // machine and has its cooldowns changed instead.
        return StrikeMarked(
            EffectType.HeavyRailRifle_PendingTarget, DSL.EntitiesWithEffects(enemies, [EffectType.HeavyRailRifle_PendingTarget]),
            marked => DSL.Foreach(marked, target => DSL.If(
                DSL.IsUnit(target), DSL.Foreach(DSL.TargetableUnits(target), unit => GetAttackUnitBehaviour(abilityState, unit)),
                GetAttackMachineBehaviour(abilityState, target))));
    }

    public override Dictionary<AbilityParam, int> GetLocalizationData(AbilityState abilityState, AbilityEntities entities) => [];
}

/// <summary>Shoots at all enemies on the tiles that the owner has marked, which stay so.</summary>
public sealed class MacroPlasmaIncinerator_AttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The way leads from the owner's own effects to the tiles that have them, so tiles marked
        // by another unit with the same ability are not hit. Other strikes here search all tiles
        // for the mark.
        var tiles = DSL.OwnerOfEffect(DSL.EffectsFromUnitSource(DSL.Owner, EffectType.MacroPlasmaIncinerator_Tile));
        // Unique makes a large unit on several marked tiles a single target.
        return DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Enemies(DSL.Owner, DSL.Units(tiles, unique: true)), MinMaxDamage(abilityState),
            GetDamageProfileOrDefault(DamageProfileType.None), GetHits(), AbilityType);
    }
}

/// <summary>Shoots at whoever is on the marked tiles, more or less often at those beside it, and less at its own kind.</summary>
public sealed class NeedsMorePokka_AttackAbility : FiredPart
{
    /// <summary>
    /// Nobody is filtered out by side, so friends on the marked tiles are shot at too.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        EffectType.NeedsMorePokka_PendingTarget, DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.NeedsMorePokka_PendingTarget]),
        tiles => DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Units(tiles, unique: true), MinMaxDamage(abilityState), DSL.Direct(GetDamageProfile()), Hits, ActiveAbilityType.NeedsMorePokka));

    /// <summary>
    /// ActiveTarget is the unit being shot at, so the number is worked out for each one separately.
    /// </summary>
    private IAmountFormula Hits
    {
        get
        {
            // The second constant is added for a target next to the caster: 6 and 3 make 9 hits
            // there and 6 elsewhere.
            var hits = DSL.Sum(
                Constant(Const.nrOfHits), DSL.ConditionalAmount(DSL.IsAdjacent(DSL.ActiveTarget, DSL.Caster), Constant(Const.nrOfHits_2)));
            // Only a friend of the same faction is spared; friends of other factions take all
            // hits. Rounding is down, so 9 hits less 50 percent are 4, and a single hit would
            // become none.
            return DSL.ConditionalAmount(
                DSL.AreFriends(DSL.Caster, DSL.ActiveTarget) & DSL.IsSameFaction(DSL.Caster, DSL.ActiveTarget),
                DSL.ReducedAmount(hits, Constant(Const.hitsReductionPct), RoundingRule.Floor), hits);
        }
    }
}

/// <summary>Shoots at whoever is on the marked tiles.</summary>
public sealed class PoundThemToDust_AttackAbility : FiredPart
{
    /// <summary>
    /// Friends on these tiles are struck like enemies, with no reduction.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        EffectType.PoundThemToDust_PendingTarget, DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.PoundThemToDust_PendingTarget]),
        tiles => DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Units(tiles, unique: true), MinMaxDamage(abilityState), GetDamageProfile(), GetHits(), ActiveAbilityType.PoundThemToDust));
}

public sealed class OverwhelmingWrath_AttackAbility : FiredPart
{
    /// <summary>
    /// The victims are whoever is adjacent when the strike comes, not when it was aimed, so an
    /// enemy that has stepped away escapes.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.Caster, EffectType.OverwhelmingWrath_PendingTarget)
        & DSL.AttackWithAttackDamage(
            DSL.Caster, DSL.AdjacentEnemies(DSL.Caster, unique: true), MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Piercing),
            GetHits(), ActiveAbilityType.OverwhelmingWrath);
}

/// <summary>An attack in full health costs the target armour, and the owner health.</summary>
public sealed class PowerTrip_OnAttackAbility : FiredPart
{
    /// <summary>
    /// The two halves don't depend on each other: the owner pays even if the target died or had no
    /// armour to begin with. The price is a share of maximum health, so at 10 percent a unit with a
    /// maximum of 120 loses 12, however little it has left.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.If(
            DSL.IsAlive(DSL.Target) & DSL.AmountIsGreaterThanZero(DSL.StatAmount(DSL.Target, StatType.FixedArmor, StatPart.Initial)),
            DSL.AddStaticStatModifierEffect(
                DSL.Target, EffectType.PowerTrip_ReduceArmor, StatType.FixedArmor, DSL.Negative(Variable(Var.armorReduction, abilityState))))
        & DSL.If(
            DSL.IsAlive(DSL.Caster),
            DSL.ChangeStat(
                DSL.Owner, new(StatType.Health, StatPart.Current), ChangeStatMode.Remove,
                DSL.PercentageOf(DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Maximum), Constant(Const.hpPct))));
}

public sealed class ProperKillyAbility : EmptyTriggeredAbility;

public sealed class SeekerMissileFrequencyLock_AttackAbility : FiredPart
{
    /// <summary>
    /// The aiming effect is on the caster, not on the target, and comes off before the shot.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RemoveEffect(DSL.Caster, EffectType.SeekerMissileFrequencyLock_Aiming)
        & DSL.AttackWithAbilityDamage(
            DSL.Caster, DSL.Target, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.HeavyRound), GetHits(),
            ActiveAbilityType.SeekerMissileFrequencyLock);
}

/// <summary>Strikes even when the attacker has died meanwhile.</summary>
public sealed class TargetingProtocols_AttackAbility : FiredPart
{
    /// <summary>
    /// Without this, the death of the attacker between aiming and striking would cancel the strike.
    /// </summary>
    public override bool AllowForDeadOwner => true;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Caster, DSL.Target, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Piercing), GetHits(),
        ActiveAbilityType.TargetingProtocols);
}

/// <summary>Strikes the attacker's enemies on the marked tiles.</summary>
public sealed class SolarAtomizer_PendingAttackAbility : FiredPart
{
    /// <summary>
    /// The owner makes the attack, but the caster decides who is an enemy. The two roles are not
    /// interchangeable here. A unit on several marked tiles is struck as one target.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        EffectType.SolarAtomizer_PendingTarget, DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.SolarAtomizer_PendingTarget]),
        tiles => DSL.AttackWithAttackDamage(
            DSL.Owner, DSL.Enemies(DSL.Caster, DSL.Units(tiles, unique: true)), MinMaxDamage(abilityState),
            GetDamageProfileOrDefault(DamageProfileType.Scorv), GetHits(), ActiveAbilityType.SolarAtomizer));
}

/// <summary>Strikes the attacker's enemies on the marked tiles, once for each tile.</summary>
public sealed class TheLantern_AttackAbility : FiredPart
{
    /// <summary>
    /// The tiles are passed on as they are, not turned into unique units first. That is why a unit
    /// covering two marked tiles is struck twice; wrapping them as in the other strikes would
    /// change the damage.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        EffectType.TheLantern_PendingTarget, DSL.EntitiesWithEffects(DSL.AllTiles(), [EffectType.TheLantern_PendingTarget]),
        tiles => DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Enemies(DSL.Caster, tiles), MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Energy), GetHits(),
            ActiveAbilityType.TheLantern));
}

/// <summary>Strikes the attacker's enemies on the marked tiles. Both forms count as the sweep.</summary>
public abstract class TheWailingDoomAttack(EffectType mark) : FiredPart
{
    /// <summary>
    /// The subclasses differ only in the mark they pass in. Damage, profile and hits come from the
    /// second set of values in the config, so changing the first set has no influence here.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => StrikeMarked(
        mark, DSL.EntitiesWithEffects(DSL.AllTiles(), [mark]),
        tiles => DSL.AttackWithAbilityDamage(
            DSL.Owner, DSL.Enemies(DSL.Caster, DSL.Units(tiles, unique: true)), MinMaxDamage2(abilityState),
            GetDamageProfileOrDefault2(DamageProfileType.Scorv), GetHits2(), ActiveAbilityType.TheWailingDoomSweeps));
}

public sealed class TheWailingDoomStrikes_DelayedAttackAbility() : TheWailingDoomAttack(EffectType.TheWailingDoomStrikes_PendingTarget);

public sealed class TheWailingDoomSweeps_DelayedAttackAbility() : TheWailingDoomAttack(EffectType.TheWailingDoomSweeps_PendingTarget);

/// <summary>Strikes all enemies around, unless they stand where there is first aid, puts out the fires, and throws back who is near.</summary>
public sealed class TheWrathOfUlveshUnleashed_AttackAbility : FiredPart
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        EffectType[] protection = [EffectType.FirstAidHeal];
        var range = Constant(Const.range);
        var area = DSL.SurroundingTiles(DSL.Caster, includeCenter: false, range);
        // Protection belongs to the tile, not to the unit: a large unit with one tile outside the
        // first aid is still struck.
        var units = DSL.Units(DSL.EntitiesWithoutEffects(area, protection), unique: true);
        // The selection is kept because the steps after the attack need the same units, whatever
        // the attack has done to them.
        var targets = DSL.Cache(DSL.Enemies(DSL.Caster, units), matchAbilityEntities: false);
        // Along with the attack go the messages for those who are spared: the protected tiles, and
        // the units in reach that are not enemies.
        var strike = DSL.AttackWithAttackDamage(
                DSL.Caster, targets, MinMaxDamage(abilityState), GetDamageProfileOrDefault(DamageProfileType.Scorv), GetHits(),
                ActiveAbilityType.TheWrathOfUlveshUnleashed)
            & DSL.Foreach(DSL.EntitiesWithEffects(area, protection), tile => DSL.Inform(TagKey.Damage_Safe_Target_Tile_Id, tile))
            & DSL.Foreach(units - targets, unit => DSL.Inform(TagKey.Damage_Safe_Target_Unit_Id, unit));
        // The order matters. The attack runs as one group, then its dead are dealt with, and only
        // then are enemies pushed, so that the push works with those still standing. The push
        // makes a fresh selection of adjacent enemies instead of using the targets, so first aid
        // doesn't protect against it. Fires go out under the caster too, since this area includes
        // the centre.
        return DSL.RemoveEffect(DSL.Caster, EffectType.TheWrathOfUlveshUnleashed_PendingTarget)
            & DSL.Inform(TagKey.Attack_Range, range)
            & DSL.AtomicGroup(GroupType.Ability_Attack, strike)
            & DSL.RemoveEffect(DSL.SurroundingTiles(DSL.Caster, includeCenter: true, range), EffectType.Fire)
            & DSL.KillDeadUnits(DSL.Caster, targets)
            & DSL.Foreach(targets, target => DSL.RemoveEffect(DSL.Children(target), EffectType.TwyrraOstelle_JustSummonedEffect))
            & DSL.AtomicGroup(DSL.PushUnit(DSL.Caster, DSL.AdjacentEnemies(DSL.Caster, unique: true)));
    }
}

/// <summary>The caster and the target change places, unless somebody else has taken that of a dead target.</summary>
public sealed class SorcerousFacade_SwitchAbility : FiredPart
{
    /// <summary>
    /// A pending death of the target is settled first, credited to its killer, because only then
    /// does it show whether its tile is free. A living target needs no such check: it moves to the
    /// caster's tile as the caster takes its own.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.If(
        DSL.IsAlive(DSL.Caster),
        DSL.KillDeadUnits(DSL.Killer(DSL.Target), DSL.Target)
        & DSL.If(DSL.IsAlive(DSL.Target) | DSL.IsCanAddUnit(DSL.MainTileOfUnits(DSL.Target)), DSL.SwitchPosition(DSL.Caster, DSL.Target)));
}

/// <summary>
/// Rockets come down on the target and around it. No unit takes more than so many; the others fall where nobody is. Whoever is hit cannot
/// move.
/// </summary>
public sealed class BrunhalRocketLauncher_AttackAbility : FiredPart
{
    /// <summary>A tile or unit for each rocket.</summary>
    public TargetsSelector GetTargetTiles()
    {
        // Say 3 rockets are meant for the target, 4 go astray and a unit may take 2. If the 4 land
        // on empty tiles, one of the 3 is cut, so 6 are left in aimed and 1 goes to a random empty
        // tile. The total stays 7, unless no tile around is empty.
        var around = DSL.AdjacentTiles(DSL.Target);
        var (onTarget, astray) = (Constant(Const.nrOfProjectiles), Constant(Const.nrOfProjectiles_2));
        // The random tiles are cached because aimed is read twice, to count it and to return it. A
        // second draw could give another count, and the number of spare rockets would be wrong.
        var aimed = DSL.LimitUnitDuplications(
            DSL.Duplicate(DSL.Target, onTarget) + DSL.Cache(DSL.PickRandomly(around, astray, allowDuplicates: true)),
            Config.GetNumberConstant(Const.nrOfProjectiles_3));
        var left = DSL.Subtract(DSL.Sum(onTarget, astray), DSL.Count(aimed));
        return aimed + DSL.Cache(DSL.PickRandomly(DSL.Filter(around, !DSL.HasUnit(DSL.ActiveTarget)), left, allowDuplicates: true));
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // One selection serves both the attack and the pinning, so exactly those under the rockets
        // are pinned.
        var impacts = GetTargetTiles();
        // Looked up for each impact, so a spotted unit takes the extra damage from every rocket
        // that hits it, and its neighbours don't.
        var extra = DSL.ConditionalAmount(
            DSL.HasEffect(DSL.Units(DSL.ActiveTarget, unique: true), EffectType.BrunhalRocketLauncher_SpottedTarget), Variable(Var.extraDmg, abilityState));
        // The spotted effect goes last, since the extra damage depends on it.
        return DSL.AttackWithAbilityDamage(
                DSL.Caster, impacts, DSL.Sum(MinMaxDamage(abilityState), extra), DSL.DamageProfileFromConfig(Config), Constant(Const.nrOfHits),
                ActiveAbilityType.BrunhalRocketLauncher)
            + DSL.AddEffect(EffectType.Pinned, AbilityStateReference, DSL.Caster, DSL.Units(impacts, unique: true))
            + DSL.RemoveEffect(DSL.Target, EffectType.BrunhalRocketLauncher_SpottedTarget);
    }
}

/// <summary>Strikes the target and two tiles beside it, even when the attacker has died meanwhile.</summary>
public sealed class ValkyrieStrike_AttackAbility : FiredPart
{
    public override bool AllowForDeadOwner => true;

    /// <summary>
    /// The two neighbours are drawn from tiles, not from units, so a strike can fall on empty
    /// ground.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAbilityDamage(
        DSL.Caster, DSL.PickRandomly(DSL.SurroundingTiles(DSL.Target, includeCenter: false), 2, includeTaunt: true) + DSL.Target,
        MinMaxDamage(abilityState), DSL.DamageProfileFromConfig(Config), Constant(Const.nrOfHits), ActiveAbilityType.ValkyrieStrike);
}
