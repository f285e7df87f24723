/*
 * Calls Radiate for the concerned units and returns the inherited blessing.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

/// <summary>The caster strengthens the friends around him.</summary>
[Shows(ActiveAbilityType.UnbreakableDuty)]
public sealed class UnbreakableDutyVisuals() : AddressingVisuals(Move.Bless)
{
    protected override IEnumerator Show()
    {
        // OfType drops tiles and nulls, and the caster is left out as the source.
        Radiate([.. GetConcerned().Select(other => other.Element).OfType<UnitView>().Where(unit => unit != Caster)]);
        return Bless();
    }
}
