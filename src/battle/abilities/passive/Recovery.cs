/*
 * Restores, steals, shares or adds health, armour and attack, in small abilities grouped by the
 * moment at which they run. Most pair a trigger with a behaviour built from DSL selectors and
 * amounts. Two abstract bases hold the triggers for the owner's moves and for the start of its
 * turn; a subclass supplies the behaviour and may narrow the trigger. The parts for eating have no
 * trigger here, because another ability runs them. Amounts mostly come from the ability's level
 * through Variable or Config.
 */
namespace KalnBattle;

// How units get health, armour and strength back, for themselves and for others.

// Wherever the owner stops

public sealed class ArmorSmithAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;

    /// <summary>
    /// The amount goes to friends beside the tile where the owner ends its movement, not to those
    /// it passes on the way.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RestoreArmor(DSL.AdjacentFriends(DSL.Owner, unique: true), Variable(Var.armorToRepair, abilityState), DamageType.Physical);
}

/// <summary>
/// Adjacent friends without the Drunk trait get nothing from this.
/// </summary>
public sealed class HaveARefillAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.UnitsWithTrait(DSL.AdjacentFriends(DSL.Owner, unique: true), UnitTrait.Drunk), Variable(Var.hpToHeal, abilityState));
}

/// <summary>Each companion of a certain kind heals the owner.</summary>
public sealed class EternalBondAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.ArrivedAtFinalTile) & DSL.OwnerIsActor;

    /// <summary>
    /// The &amp; keeps friends that also have the configured unit id. Each companion is the healer
    /// of its own heal, so with hpToHeal at 5 two companions make two heals of 5, and without a
    /// companion nothing happens.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Foreach(
        DSL.AdjacentFriends(DSL.Caster, unique: true) & DSL.WithEntityId(Config.GetStringConstant(Const.unitId)),
        companion => DSL.Heal(companion, DSL.Owner, Variable(Var.hpToHeal, abilityState)));
}

// After each move of the owner

public abstract class AfterOwnMoveAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The subclasses measure neighbours from DSL.Caster or DSL.Owner alike, which works because
    /// this trigger accepts just the owner's own moves.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.UnitAfterMove) & DSL.OwnerIsActor;
}

/// <summary>Takes armour from the enemies beside it.</summary>
public sealed class IronAssemblyAbility : AfterOwnMoveAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.StealArmor(DSL.Owner, [DSL.Owner], DSL.AdjacentEnemies(DSL.Caster, unique: true), Variable(Var.armorToSteal, abilityState));
}

/// <summary>Shares health and armour evenly with friends beside it that can do the same.</summary>
public sealed class HarmonizeAbility : AfterOwnMoveAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // The owner is added explicitly, since the selection of its adjacent friends does not
        // supply it. Neighbours without this ability neither give nor receive.
        var group = DSL.UnitsWithTriggeredAbility(DSL.AdjacentFriends(DSL.Owner, unique: true) + DSL.Owner, AbilityType);
        // Health and armour are two separate pools. Current values are evened out, so the maxima
        // of the units stay as they are.
        return DSL.EqualizeStat(group, new(StatType.Health, StatPart.Current)) & DSL.EqualizeStat(group, new(StatType.Armor, StatPart.Current));
    }
}

/// <summary>Summons beside it give the owner the health that it lacks, each its share.</summary>
public sealed class MendSteedAbility : AfterOwnMoveAbility
{
    /// <summary>
    /// The base returns the interface, and the cast gives back the type whose &amp; can join a
    /// further condition. An owner at full health has nothing to fill up, so it does not trigger.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() => (AbilityTrigger)base.CreateTrigger() & DSL.IsWounded(DSL.Caster);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        // Summons of either side are taken, as the selection does not ask for friends.
        var summons = DSL.UnitsWithTrait(DSL.AdjacentUnits(DSL.Caster, unique: true), UnitTrait.Summon);
        // With 12 health missing and 3 summons the share is 4. If hpToSteal is 3, the lower value
        // wins below and the owner regains at most 9.
        var share = DSL.Divide(DSL.StatAmount(DSL.Caster, StatType.Health, StatPart.Missing), DSL.Count(summons));
        return DSL.StealHealth(
            DSL.Caster, [DSL.Caster], summons, StatAddMode.FillUp, DSL.Min(Variable(Var.hpToSteal, abilityState), share), TriggeredAbilityType.MendSteed);
    }
}

/// <summary>Freezes water and the like around the owner, which grows stronger with each such tile.</summary>
public sealed class SlushAbility : AfterOwnMoveAbility
{
    /// <summary>
    /// Holds the effect types that ice replaces. Ice itself is left out, so tiles that are already
    /// frozen add no attack. The list is built once, when the type is initialised, so the effect
    /// rules must be available by then.
    /// </summary>
    private static readonly EffectType[] _freezable = [.. StaticBattleRules.Effect.GetEffectTypesToReplace(EffectType.Ice).Where(type => type != EffectType.Ice)];

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType)
    {
        var origin = DSL.Tiles(DSL.Caster);
        // The cache fixes the tiles before the ice is laid. Ice replaces the very effects searched
        // for, so a later search would no longer find these tiles and the count for the attack
        // bonus would be lost.
        var wet = DSL.Cache(DSL.EntitiesWithEffects(DSL.AdjacentTiles(origin) + origin, _freezable), matchAbilityEntities: false);
        // The owner's own tiles freeze in any case, but count towards the bonus only if they were
        // wet. Three wet tiles with extraDmg at 2 add 6 to the current attack; none add 0.
        return DSL.AddEffect(EffectType.Ice, AbilityStateReference, origin + wet)
            & DSL.ChangeStat(
                DSL.Caster, new(StatType.Attack, StatPart.Current), ChangeStatMode.Add, DSL.Multiply(DSL.Count(wet), Variable(Var.extraDmg, abilityState)));
    }
}

// In the owner's turn

public sealed class HoldTheLineAbility : BaseTriggeredAbility
{
    /// <summary>
    /// The check waits for the end of the turn, because until then the owner could still move and
    /// lose the armour.
    /// </summary>
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnEnd) & DSL.IsOwnersTurn() & DSL.DoesNotHaveFlag(DSL.Owner, UnitFlag.Moved);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddArmor(DSL.Owner, Variable(Var.armor, abilityState));
}

/// <summary>
/// Uses TurnStart_Other, not the TurnStart_Actions event on which EagerAbilityAbility moves its
/// owner. Changing the event here shifts the timing of all subclasses.
/// </summary>
public abstract class OwnTurnAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() => DSL.On(EventTriggerType.TurnStart_Other) & DSL.IsOwnersTurn();
}

public sealed class DragonAbility : OwnTurnAbility
{
    /// <summary>
    /// The maximum is passed as the amount because it covers any loss: with 3 of 10 armour left, 10
    /// is more than the 7 missing.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.RestoreArmor(DSL.Owner, DSL.StatAmount(DSL.Owner, StatType.Armor, StatPart.Maximum));
}

public sealed class IronbarkAbility : OwnTurnAbility
{
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.Owner, Variable(Var.hpToHeal, abilityState)) & DSL.RestoreArmor(DSL.Owner, Variable(Var.armorToRepair, abilityState));
}

public sealed class TreeAncientHealAbility : OwnTurnAbility
{
    /// <summary>
    /// Healable filters before the random pick, so the single heal is not spent on a friend that
    /// cannot use it.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Heal(
        DSL.Owner, DSL.PickRandomly(DSL.Healable(DSL.AdjacentFriends(DSL.Owner, unique: true)), 1), Variable(Var.hpToHeal, abilityState));
}

/// <summary>Unless the owner has used its ability.</summary>
public sealed class RegenerationAbility : OwnTurnAbility
{
    protected override IAbilityTrigger CreateTrigger() => (AbilityTrigger)base.CreateTrigger() & !DSL.HasOwnersActiveAbilityBeenUsed;

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Owner, DSL.Owner, Variable(Var.hpToHeal, abilityState));
}

/// <summary>With no enemy beside it, the owner takes a step towards the nearest.</summary>
public sealed class EagerAbilityAbility : BaseTriggeredAbility
{
    protected override IAbilityTrigger CreateTrigger() =>
        DSL.On(EventTriggerType.TurnStart_Actions) & DSL.IsOwnersTurn() & DSL.AmountIsZero(DSL.AdjacentEnemies(DSL.Owner, unique: true));

    /// <summary>
    /// DSL.One limits the movement to a single step. The choice of tile weighs the distance to the
    /// closest enemy and the tile itself.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.PerformAIMovement(DSL.Owner, DSL.One, new UtilityDefinition([new(UtilityType.MinDistanceToClosestEnemy), new(UtilityType.Tile)]));
}

// Eating others. What devours them runs these.

public sealed class DevourAbility : FiredPart
{
    /// <summary>
    /// The eater is DSL.Caster of the running event, and it ends up on the tiles of the unit it has
    /// eaten.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.Heal(DSL.Caster, DSL.Caster, Variable(Var.hpToHeal, abilityState)) & DSL.MoveUnit(DSL.Caster, DSL.Tiles(DSL.Target));
}

/// <summary>Knows whom the owner would rather eat, for the computer.</summary>
public sealed class NomNomAbility : AfterOwnMoveAbility
{
    public override AbilityPriority Priority => AbilityPriority.Last;

    /// <summary>
    /// The origin is a parameter, so a caller can ask about a place where the owner does not stand.
    /// Friend and enemy are still judged from DSL.Caster.
    /// </summary>
    public TargetsSelector AdjacentSummons(ITargetsSelector origin) => DSL.UnitsWithTrait(DSL.AdjacentUnits(origin, unique: true), UnitTrait.Summon);
    public TargetsSelector AdjacentEnemySummons(ITargetsSelector origin) => DSL.Enemies(DSL.Caster, AdjacentSummons(origin));
    public TargetsSelector AdjacentFriendlySummons(ITargetsSelector origin) => DSL.Friends(DSL.Caster, AdjacentSummons(origin));

    /// <summary>Enemies first, otherwise in any order.</summary>
    public TargetsSelector AdjacentSortedSummons(ITargetsSelector origin) =>
        DSL.Randomize(AdjacentEnemySummons(origin)) + DSL.Randomize(AdjacentFriendlySummons(origin));

    /// <summary>
    /// Triggering changes nothing in battle; the class is useful for its public selectors.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) => DSL.Nothing();
}

/// <summary>The owner takes over the strength of its meal, up to a limit.</summary>
public sealed class NomNomOnDevourAbility : FiredPart
{
    /// <summary>
    /// These limits apply to each stat separately and depend on the ability's level.
    /// </summary>
    public int MaxHp(AbilityState abilityState) => Config.GetVariableForLevel(Var.hp, abilityState);
    public int MaxArmor(AbilityState abilityState) => Config.GetVariableForLevel(Var.armor, abilityState);
    public int MaxAttack(AbilityState abilityState) => Config.GetVariableForLevel(Var.dmg, abilityState);

    /// <summary>
    /// Each gain is the smaller of the limit and the meal's stat: with a limit of 10, a target with
    /// 7 health gives 7 and one with 14 gives 10. Attack goes into the modification part, unlike in
    /// SlushAbility, which changes the current value.
    /// </summary>
    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState, EventTriggerType triggerType) =>
        DSL.AddHealth(DSL.Caster, FromTarget(StatType.Health, MaxHp(abilityState)))
        & DSL.AddArmor(DSL.Caster, FromTarget(StatType.Armor, MaxArmor(abilityState)))
        & DSL.ChangeStat(
            DSL.Caster, new(StatType.Attack, StatPart.Modification), ChangeStatMode.Modify, FromTarget(StatType.Attack, MaxAttack(abilityState)), DSL.Target);

    // It may be dead by now.
    private IAmountFormula FromTarget(StatType stat, int max) =>
        DSL.Min(DSL.Direct(max), DSL.StatAmount(DSL.Target, stat, selectionType: UnitSelectionType.Any));
}
