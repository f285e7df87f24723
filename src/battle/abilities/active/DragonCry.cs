/*
 * Triggers hatching on the friendly units with one configured id, then hands armour to the
 * friendly units with a second id, in an amount read from the caster's armour.
 */
namespace KalnBattle;

/// <summary>Makes all friendly dragon eggs hatch, whatever their colour, and gives the caster's armour to the dragonlings.</summary>
public sealed class DragonCryAbility()
    : ADeprecatedActiveAbility(TargetingOptions.SelfCastIfValidCasterTargetingOptions, AbilityAttackType.Others)
{
    private static readonly TriggeredAbilityType[] _eggs =
        [TriggeredAbilityType.DragonEggRed, TriggeredAbilityType.DragonEggGreen, TriggeredAbilityType.DragonEggBlue, TriggeredAbilityType.DragonEggBlack];

    public TargetsSelector FriendlyDragonlingsOnBoard() => FriendsWithId(Const.unitId_2);

    protected override IAbilityBehaviour CreateBehaviour(AbilityState abilityState)
    {
        var hatching = DSL.Nothing();
        // The colour of an egg is not looked up: the same units get the trigger for each of the
        // four colours.
        foreach (var egg in _eggs) hatching &= DSL.TriggerAbility(FriendsWithId(Const.unitId), egg);
        // The armour step follows the hatching, because its targets are found by the id of the
        // dragonlings.
        return hatching & DSL.StealArmor(DSL.Caster, [FriendlyDragonlingsOnBoard()], DSL.Caster, DSL.StatAmount(DSL.Caster, StatType.Armor));
    }

    private TargetsSelector FriendsWithId(AbilityConstantType id) =>
        DSL.UnitsWithId(DSL.Friends(DSL.Caster, DSL.AllAliveUnits()), Config.GetStringConstant(id));
}
