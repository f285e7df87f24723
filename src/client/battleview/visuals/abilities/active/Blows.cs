/*
 * Shows weapon abilities struck at close range. Many classes only choose an element, a weapon and
 * a Move, and the base class plays that move. The others override Show to pick a gesture or to put
 * base steps in order. Only the ability with three weapons keeps state while it runs: its strike
 * index decides which weapon is shown.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What strikes from near

/// <summary>His shade strikes all of them.</summary>
public sealed class ExecutionerVisuals() : StyledAbilityVisuals(Element.Steel, "axe")
{
    /// <summary>
    /// The blow is not run here but handed to Haunt as a coroutine.
    /// </summary>
    protected override IEnumerator Show() => Haunt(Blow(Gesture.Fall));
}

public sealed class GrudgemaulVisuals() : StyledAbilityVisuals(Element.Steel, "hammer", Move.Blow);

public sealed class GreatFrostAxeVisuals() : StyledAbilityVisuals(Element.Cold, "axe")
{
    protected override IEnumerator Show() => Blow(Gesture.Fall);
}

/// <summary>Those who stand near take it first.</summary>
public sealed class GauntletsOfSarmaneVisuals() : StyledAbilityVisuals(Element.Plasma, "fist")
{
    protected override IEnumerator Show() => Wave(Caster);
}

public sealed class HammerOfWrathVisuals() : StyledAbilityVisuals(Element.Holy, "hammer")
{
    protected override IEnumerator Show() => Leap();
}

public sealed class HeraldOfTheApocalypseVisuals() : StyledAbilityVisuals(Element.Toxic, "scythe", Move.Blow);

/// <summary>Two blades cross: from now on they have only each other.</summary>
public sealed class HolyDuelVisuals() : StyledAbilityVisuals(Element.Holy, "sword")
{
    protected override IEnumerator Show() => Blow(Gesture.Close);
}

public sealed class KissOfDeathVisuals() : StyledAbilityVisuals(Element.Blood, "wings", Move.Chain);

/// <summary>From one to the next, and never back.</summary>
public sealed class SilentDeathVisuals() : StyledAbilityVisuals(Element.Psychic, "sword", Move.Chain);
public sealed class LivingBatteringRamVisuals() : StyledAbilityVisuals(Element.Steel, "fist", Move.Blow);
public sealed class SkarvelVrazzVisuals() : StyledAbilityVisuals(Element.Blood, "saw", Move.Blow);
public sealed class ReapingScytheVisuals() : StyledAbilityVisuals(Element.Toxic, "scythe", Move.Sweep);
public sealed class ReapingTalonsVisuals() : StyledAbilityVisuals(Element.Steel, "claw", Move.Sweep);

/// <summary>Three strikes with three weapons.</summary>
public sealed class SlayMaimSearVisuals : StyledAbilityVisuals
{
    private static readonly string[] _weapons = ["axe", "saw", "flame"];
    /// <summary>
    /// Thing reads this index at each call, so it must stay within _weapons while a stroke is
    /// shown.
    /// </summary>
    private int _strike;

    protected override Element? Own => Element.Fire;
    protected override string Thing => _weapons[_strike];

    protected override IEnumerator Show()
    {
        // Rounds the group size up, so there are never more groups than weapons: 7 targets give
        // groups of 3, 3 and 1, while 4 give 2 and 2, and the flame is not used. Without targets
        // the size is still 1, as Chunk accepts no 0, and the loop does not run.
        var strikes = HitTargets.Chunk(Math.Max(1, (HitTargets.Count + _weapons.Length - 1) / _weapons.Length)).ToArray();
        for (_strike = 0; _strike < strikes.Length; _strike++)
        {
            // The stroke and the crash go to the first target of the group, but the whole group is
            // struck. Only the third strike asks for a gesture of its own.
            yield return Utils.Flow.Wait.WaitForSeconds(ShowStroke(PlaceOf(strikes[_strike][0]), _strike == 2 ? Gesture.Fall : null));
            Crash(PlaceOf(strikes[_strike][0]), 0.7f);
            foreach (var target in strikes[_strike]) Strike(target, "slash");
        }
        // After three strikes the index is 3, past the last weapon, and Thing would throw if it
        // were read again.
        _strike = 0;
    }
}

/// <summary>A strike, and the ground around will follow.</summary>
public sealed class PoundThemToDustVisuals() : StyledAbilityVisuals(Element.Fire, "hammer")
{
    protected override IEnumerator Show()
    {
        // Aim starts only when the blow has ended.
        yield return Blow();
        yield return Aim();
    }
}
