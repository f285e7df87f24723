/*
 * Plays the shows of abilities that help the caster's own side, such as heals, shields, repairs
 * and war cries. Nearly all come down to the inherited Bless(), so the classes differ mainly in
 * the element from Own and the figure from Thing. Some put a step before or after it: Draw gathers
 * power from the board first, while Smite or Curse shows what the same ability does to others.
 * Nothing is stored between shows. DragonCryVisuals alone works out its element, through a static
 * method that other classes can call too.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What helps friends

public sealed class BloodChaliceVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "chalice";
    protected override IEnumerator Show() => Bless();
}

/// <summary>A roar under which eggs stir, and scales harden.</summary>
[Shows(ActiveAbilityType.DragonCryRed, ActiveAbilityType.DragonCryBlue, ActiveAbilityType.DragonCryGreen, ActiveAbilityType.DragonCryBlack)]
public sealed class DragonCryVisuals : StyledAbilityVisuals
{
    protected override string Thing => "egg";
    /// <summary>
    /// One class serves four cries, so the element is worked out from Name at each read, and Name
    /// must be set before that. ColorOf tries the endings in turn and minds upper and lower case:
    /// "DragonCryBlue" gives Cold, "DragonCryblue" would not. What matches none becomes Psychic,
    /// which is how "DragonCryBlack" gets it. A new colour without a branch of its own would turn
    /// Psychic too, with no error.
    /// </summary>
    protected override Element? Own => ColorOf(Name);
    protected override IEnumerator Show() => Bless();

    /// <summary>Dragons and their eggs say it at the end of their names.</summary>
    internal static Element ColorOf(string name) =>
        name.EndsWith("Red", StringComparison.Ordinal) ? Element.Fire : name.EndsWith("Blue", StringComparison.Ordinal) ? Element.Cold : name.EndsWith("Green", StringComparison.Ordinal) ? Element.Nature : Element.Psychic;
}

/// <summary>All fires around end in a shield.</summary>
public sealed class FlameShieldVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "shield";

    protected override IEnumerator Show()
    {
        // Both lists become one before Draw is called, tiles first and then units, so 2 tiles and
        // 1 unit make 3 entries. If both are empty, Draw gets an empty list and the blessing still
        // follows. The fires must be gathered first, as the shield is what they end in.
        yield return Draw([.. GetEffectRefreshingTiles(EffectType.Fire), .. GetRemainingArmorChangingUnits()]);
        yield return Bless();
    }
}

/// <summary>All ice around becomes strength.</summary>
public sealed class IceAssemblyVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Cold;
    protected override string Thing => "crystal";

    protected override IEnumerator Show()
    {
        // Tiles alone are drawn from here; units with changing armour play no part, unlike in
        // FlameShieldVisuals.
        yield return Draw(GetEffectRefreshingTiles(EffectType.Ice));
        yield return Bless();
    }
}

/// <summary>Those of the dark take heart at it, all others despair.</summary>
public sealed class HornOfDespairVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "horn";

    protected override IEnumerator Show()
    {
        yield return Bless();
        // A step of its own, so despair is seen after the heartening. Both halves share horn and
        // element, since Own and Thing are fixed for the class.
        yield return Curse();
    }
}

/// <summary>
/// One class stands for three ability types, so a new hammer or element shows in all three repairs.
/// </summary>
[Shows(ActiveAbilityType.Repair, ActiveAbilityType.MechRepair, ActiveAbilityType.BattleTinkererRepair)]
public sealed class RepairVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Energy;
    protected override string Thing => "hammer";
    protected override IEnumerator Show() => Bless();
}

public sealed class UnbreakableDutyVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "shield";
    protected override IEnumerator Show() => Bless();
}

public sealed class WarHowlVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "horn";
    protected override IEnumerator Show() => Bless();
}

/// <summary>
/// There is no Show here, so the inherited one runs with this gear and element. A change to the
/// base Show reaches this class, while classes with their own Show keep theirs.
/// </summary>
public sealed class WarConstructVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "gear";
}

public sealed class SorcerousFacadeVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "mask";
    protected override IEnumerator Show() => Bless();
}

public sealed class KillCommandVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Blood;
    protected override string Thing => "skull";
    /// <summary>
    /// In spite of skull and blood this is a gift: it takes the same road as a heal.
    /// </summary>
    protected override IEnumerator Show() => Bless();
}

/// <summary>The same light heals some and burns others.</summary>
public sealed class MassHealVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "sun";

    protected override IEnumerator Show()
    {
        // The burning goes first so that the show ends on the healing.
        yield return Smite();
        yield return Bless();
    }
}

/// <summary>
/// The ability type is plain Heal while the class is called NormalHeal, so the attribute ties the
/// two together.
/// </summary>
[Shows(ActiveAbilityType.Heal)]
public sealed class NormalHealVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "leaf";
    protected override IEnumerator Show() => Bless();
}

public sealed class RejuvenationVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// BloodChaliceVisuals shows the same chalice with the same blessing; only the element tells
    /// them apart.
    /// </summary>
    protected override Element? Own => Element.Nature;
    protected override string Thing => "chalice";
    protected override IEnumerator Show() => Bless();
}

public sealed class RoyalFanfareVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "horn";
    protected override IEnumerator Show() => Bless();
}
