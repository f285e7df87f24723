/*
 * Sets the element and the thing for seven blessing abilities, and leaves the playing to the base
 * class. Each class overrides Own and Thing with fixed values, and its Show starts the inherited
 * Bless. Six classes return that routine as it is, while RitesOfRestorationVisuals runs Summon
 * after it.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// What helps friends

public sealed class FoulInfusionVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Toxic;
    /// <summary>
    /// A plain string, so the compiler does not notice a misspelt name.
    /// </summary>
    protected override string Thing => "vial";
    protected override IEnumerator Show() => Bless();
}

public sealed class InspiredToGreatnessVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "sun";
    protected override IEnumerator Show() => Bless();
}

public sealed class MomentShackleVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "chain";
    protected override IEnumerator Show() => Bless();
}

public sealed class MyWillBeDoneVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "eye";
    protected override IEnumerator Show() => Bless();
}

public sealed class RevitalizingMalignancyVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Toxic;
    protected override string Thing => "tendril";
    protected override IEnumerator Show() => Bless();
}

public sealed class ShroudPsalmVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "book";
    protected override IEnumerator Show() => Bless();
}

/// <summary>For the living and the dead.</summary>
public sealed class RitesOfRestorationVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "book";

    protected override IEnumerator Show()
    {
        // Two steps need an iterator here: Summon is called only after the routine of Bless has
        // ended.
        yield return Bless();
        yield return Summon();
    }
}
