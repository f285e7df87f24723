using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>
/// The look of an ability that only changes the numbers of a hit: a symbol in the colour of an element, which <see cref="BattleFeel"/> shows with the hit. Abilities without a symbol for hits (ground, marks, well-known rules) are not shown.
/// </summary>
/// <param name="Thing">The symbol, one of <see cref="PropArt.Names"/>.</param>
/// <param name="Ability">The name of the ability that causes the effect; empty without one.</param>
internal sealed record BlowLook(Element Element, string Thing, string Ability)
{
    public static BlowLook? Of(EffectType effect) => Looks.Of(effect) is { Blow: var (thing, element), Owner: var owner } ? new(element, thing, owner) : null;

    /// <summary>The look of an ability that permanently hardens the unit's armour; null without one.</summary>
    public static BlowLook? OfArmour(AUnitView unit) =>
        unit.GetAbility(TriggeredAbilityType.AblativePlating) != null ? OfAbility(TriggeredAbilityType.AblativePlating) : null;

    /// <summary>The look of a unit's weakness from behind; null when the attack does not come from there.</summary>
    public static BlowLook? OfRear(AUnitView unit, TileView? from) =>
        from?.HasEffect(EffectType.WeakerRearArmourTile) == true && unit.GetAbility(TriggeredAbilityType.WeakerRearArmour) != null
            ? OfAbility(TriggeredAbilityType.WeakerRearArmour) : null;

    private static BlowLook OfAbility(TriggeredAbilityType ability) => new(Element.Steel, Looks.Of(ability.ToString()).Thing, ability.ToString());

    /// <summary>The unit with the ability: the given one, or else the nearest unit that has it and shares it.</summary>
    public AUnitView FindOwner(IKalnGameViews views, AUnitView unit)
    {
        if (Has(unit)) return unit;
        var (owner, nearest) = (unit, float.MaxValue);
        foreach (var other in views.GetAllUnitViews())
        {
            if (other.IsNullOrDisposed() || other.IsDead() || !Has(other)) continue;
            var far = Vector3.DistanceSquared(other.Position, unit.Position);
            if (far < nearest) (owner, nearest) = (other, far);
        }
        return owner;

        bool Has(AUnitView it) => it.Abilities.Exists(known => (known.TriggeredAbility?.Type.ToString() ?? known.ActiveAbility?.Type.ToString() ?? "") == Ability);
    }
}
