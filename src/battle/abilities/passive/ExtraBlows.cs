namespace KalnBattle;

// Blows that come with what the owner does, or answer what others do to it.

// With the owner's attacks

public abstract class WithNormalAttackAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.NormalAttack) & DSL.OwnerIsActor;
}

/// <summary>Runs an enemy through who stands right behind the target.</summary>
public sealed class SkewerAbility : WithNormalAttackAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Caster, DSL.Enemies(DSL.Caster, DSL.UnitBehindAtDistance(DSL.CasterTile, DSL.Target, 1, unique: true)), DmgDamage(abilityState), AbilityType);
}

/// <summary>Strikes another enemy beside the target.</summary>
public sealed class ForceOfNatureAttackAbility : WithNormalAttackAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Caster, DSL.PickRandomly(DSL.AdjacentEnemies(DSL.Caster, DSL.Target, unique: true) - DSL.Target, 1), DmgDamage(abilityState), AbilityType);
}

/// <summary>Heals reach another wounded friend beside the target, and from there the next.</summary>
public sealed class ForceOfNatureHealAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitHealed) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var wounded = DSL.UnitsWithStatBiggerThan(
            DSL.AdjacentFriends(DSL.Caster, DSL.Target, unique: true), StatType.Health, StatPart.Missing, DSL.Zero);
        return DSL.Heal(DSL.Owner, DSL.PickRandomly(wounded, 1), Variable(Var.hpToHeal, abilityState));
    }
}

/// <summary>Grenades hit some of the tiles around the target.</summary>
public sealed class GrenadierAbility : WithNormalAttackAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var grenades = DSL.RandomAmount(Constant(Const.nrOfProjectilesMin), Constant(Const.nrOfProjectilesMax)).Calculate();
        var tiles = DSL.Cache(DSL.PickRandomly(DSL.AdjacentTiles(DSL.Target) - DSL.Tiles(DSL.Target), grenades));
        return DSL.AbilityAreaDamage(DSL.Owner, tiles, MinMaxDamage(abilityState), AbilityType, DamageType.Physical);
    }
}

/// <summary>A rock falls on one of the tiles around the target.</summary>
public sealed class RockLobAbility : WithNormalAttackAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackAreaDamage(DSL.Caster, DSL.Cache(DSL.PickRandomly(DSL.AdjacentTiles(DSL.Target), 1)), DmgDamage(abilityState), AbilityType);
}

// With the owner's moves

/// <summary>Strikes all enemies beside it, those in darkness harder.</summary>
public sealed class BladeSpinAbility : AfterOwnMoveAbility
{
    public override AbilityPriority Priority => AbilityPriority.Last;

    public TargetsSelector AdjacentEnemies(TargetsSelector tile) => DSL.AdjacentEnemies(DSL.Caster, tile, unique: true);
    public TargetsSelector AdjacentEnemiesInDarkness(TargetsSelector tile) => DSL.EntitiesOnTilesWithEffect(AdjacentEnemies(tile), EffectType.Darkness);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var dark = AdjacentEnemiesInDarkness(DSL.Caster);
        return DSL.AttackWithAttackDamage(DSL.Caster, AdjacentEnemies(DSL.Caster) - dark, MinMaxDamage(abilityState), AbilityType)
            & DSL.AttackWithAttackDamage(DSL.Caster, dark, DSL.Sum(MinMaxDamage(abilityState), Variable(Var.extraDmg, abilityState)), AbilityType);
    }
}

/// <summary>Drops a bomb on an enemy beside the way.</summary>
public sealed class BombsAwayAbility : AfterOwnMoveAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var enemies = DSL.AdjacentEnemies(DSL.Caster, DSL.CasterTile, unique: true) + DSL.AdjacentEnemies(DSL.Caster, DSL.TargetTiles, unique: true);
        return DSL.AttackWithAbilityDamage(DSL.Caster, DSL.PickRandomly(enemies, 1), MinMaxDamage(abilityState), AbilityType, DamageType.Physical);
    }
}

/// <summary>Comes down upon enemies. Whoever finds no way out from under it is crushed.</summary>
public sealed class FatalLandingAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.PreUnitMove) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var landed = DSL.Units(DSL.UnitFeetTiles, unique: true);
        var crush = DSL.Kill(DSL.Caster, landed, KillUnitBehaviourOptions.ForDirectKill());
        return DSL.AttackWithAbilityDamage(DSL.Caster, DSL.Enemies(DSL.Caster, landed), DmgDamage(abilityState), AbilityType, DamageType.Physical)
            & DSL.AttackTiles(DSL.UnitFeetTiles)
            & DSL.PushAwayFromBlacklistTiles(DSL.Caster, landed, DSL.UnitFeetTiles, knockbackDamage: false)
            & crush & crush; // what a death leaves behind, too
    }
}

// With the owner's turn

/// <summary>Burns the enemies beside the owner, red and black ones twice as much.</summary>
public sealed class AuraOfTheStarsAbility : BaseTriggeredAbility
{
    public static readonly List<UnitAffinity> AFFINITIES_DOUBLE_DAMAGE = [UnitAffinity.Red, UnitAffinity.Black];

    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn();

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var near = DSL.Cache(DSL.AdjacentEnemies(DSL.Caster, unique: true));
        var doubled = DSL.UnitsWithAffinities(near, AFFINITIES_DOUBLE_DAMAGE);
        return DSL.AttackWithAbilityDamage(DSL.Owner, near - doubled, MinMaxDamage(abilityState), AbilityType, DamageType.Magical)
            & DSL.AttackWithAbilityDamage(DSL.Owner, doubled, DSL.Double(MinMaxDamage(abilityState)), AbilityType, DamageType.Magical);
    }
}

/// <summary>Out of the dark the owner loses half its health in each turn.</summary>
public sealed class BurnedByLightSelfDmgAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & !DSL.HasEffect(DSL.Tiles(DSL.Owner), EffectType.Darkness);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.DirectDamage(
        DSL.Owner, DSL.Owner, DSL.Half(DSL.StatAmount(DSL.Owner, StatType.Health, StatPart.Initial), RoundingRule.Ceil), AbilityType);
}

// Upon those who come beside the owner

/// <summary>Attacks enemy summons that come or appear there.</summary>
public sealed class PrimalInstinctAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger()
    {
        var isSummon = DSL.HasTrait(DSL.Target, UnitTrait.Summon);
        var isEnemyBesideOwner = DSL.IsAdjacent(DSL.Owner, DSL.Target) & DSL.AreEnemies(DSL.Owner, DSL.Target);
        return (DSL.On(EventTriggerType.UnitAfterMove) & isSummon & isEnemyBesideOwner)
            | (DSL.On(EventTriggerType.UnitDisplaced) & isSummon & isEnemyBesideOwner)
            | (DSL.On(EventTriggerType.UnitAdded) & isSummon & !DSL.IsReplacedUnit(DSL.Target) & isEnemyBesideOwner);
    }

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, DmgDamage(abilityState), AbilityType);
}

/// <summary>Attacks whoever is thrown there.</summary>
public sealed class QuickSlashAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.UnitDisplaced) & !DSL.AreFriends(DSL.Owner, DSL.Target) & DSL.IsAdjacent(DSL.Owner, DSL.Target);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Target, DmgDamage(abilityState), AbilityType);
}

// When the owner is hurt

/// <summary>Stings back, also at other bees, but not at the owner, who would be stung for being stung.</summary>
public sealed class BeeSwarmAbility : BaseTriggeredAbility
{
    // Two swarms that answer each other would not stop.
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.PostDamageTaken) & DSL.OwnerIsTarget & DSL.IsUnit(DSL.Actor) & !DSL.OwnerIsActor & !DSL.CurrentAbilityIs(AbilityType);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Owner, DSL.Actor, DmgDamage(abilityState), AbilityType);
}

/// <summary>Its spores hurt everybody around, friend and enemy.</summary>
public sealed class ToadstoolSporesAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() =>
        (DSL.On(EventTriggerType.PostDamageTaken) | DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false)) & DSL.OwnerIsTarget;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AttackWithAttackDamage(
        DSL.Owner, DSL.UnitsWithoutTrait(DSL.AdjacentUnits(DSL.Owner, unique: true), UnitTrait.Object), DmgDamage(abilityState), AbilityType);
}

// When the owner dies

public abstract class OnOwnDeathAbility : BaseTriggeredAbility
{
    public override bool AllowForDeadOwner => true;

    protected override IAbilityTrigger CreateTrigger() => DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & DSL.OwnerIsTarget;
}

public sealed class SpiritBladesAbility : OnOwnDeathAbility
{
    public int AttackDamage(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);

    /// <param name="dsl">Whose generator picks them.</param>
    public TargetsSelector RandomAdjacentEnemies(DSLFactory dsl) =>
        dsl.PickRandomly(dsl.AdjacentEnemies(dsl.Caster, dsl.CasterTile, unique: true), Constant(Const.nrOfTargets));

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AttackWithAttackDamage(DSL.Caster, RandomAdjacentEnemies(DSL), DSL.Direct(AttackDamage(abilityState)), AbilityType);
}

public sealed class WreckageAbility : OnOwnDeathAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.AbilityAreaDamage(
        DSL.Owner, DSL.SurroundingTiles(DSL.Owner, includeCenter: false), MinMaxDamage(abilityState), AbilityType, DamageType.Physical);
}

/// <summary>Enemies that die beside the owner leave more.</summary>
public sealed class LooterTraitAbility : BaseTriggeredAbility
{
    // The dying unit still lies there, but is no longer alive.
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.OnPreDeath(triggerOnOverkill: true, triggerOnSteppable: false) & !DSL.AreFriends(DSL.Owner, DSL.Target)
        & DSL.IsAdjacent(DSL.Owner, DSL.Target, UnitSelectionType.Any) & !DSL.HasTrait(DSL.Target, UnitTrait.Object)
        & !DSL.HasTrait(DSL.Target, UnitTrait.Summon);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.IncreaseLootMultiplier(DSL.Owner, DSL.Target, Constant(Const.lootMultiplierIncreasePct));
}
