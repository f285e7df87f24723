/*
 * Describes how abilities look that bring units to the board or move them about. Each class is a
 * short recipe for its base: Own gives the element, Thing the symbol, and Show the course of
 * events, put together from inherited steps such as Summon, Lay or Banish. The argument of Summon
 * chooses the way in which the newcomers arrive. A Show with several steps yields them one by one,
 * so that each begins when the one before has ended; a Show with one step hands it straight on.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Who joins, and who changes places

[Shows(ActiveAbilityType.Shamblors)]
public sealed class SpawnShamblorsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Toxic;
    protected override string Thing => "skull";
    /// <summary>
    /// Without an argument, Summon uses its own default for the arrival.
    /// </summary>
    protected override IEnumerator Show() => Summon();
}

[Shows(ActiveAbilityType.SpawnSkitterlings, ActiveAbilityType.SpawnSkitterlings2, ActiveAbilityType.SpawnSkitterlings3)]
public sealed class SpawnSkitterlingsVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "bug";
    protected override IEnumerator Show() => Summon(Arrival.OnFoot);
}

public sealed class SporeMineLauncherVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "spore";

    protected override IEnumerator Show()
    {
        // The ring is finished before anything grows, so the ground is marked when the newcomers
        // appear.
        yield return Lay("ring");
        yield return Summon(Arrival.Growing);
    }
}

public sealed class SupremeCommanderVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "crown";
    protected override IEnumerator Show() => Summon(Arrival.OnFoot);
}

public sealed class InvocationOfMachineVengeanceVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Energy;
    protected override string Thing => "gear";
    protected override IEnumerator Show() => Summon(Arrival.OnFoot);
}

public sealed class FireSpitterVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "gear";
    /// <summary>
    /// Something built is dropped in from above rather than walking on, as in SupplyDropVisuals.
    /// </summary>
    protected override IEnumerator Show() => Summon(Arrival.FromSky);
}

public sealed class HatchTadpolesVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Toxic;
    protected override string Thing => "egg";

    protected override IEnumerator Show()
    {
        // The same course as in SporeMineLauncherVisuals, with another element and symbol: first
        // the ring, then the growth.
        yield return Lay("ring");
        yield return Summon(Arrival.Growing);
    }
}

public sealed class HolyBrothersVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Holy;
    protected override string Thing => "sword";
    protected override IEnumerator Show() => Summon(Arrival.FromFar);
}

/// <summary>Friends come, all get faster, and the caster is off already.</summary>
public sealed class HurrokVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "banner";

    protected override IEnumerator Show()
    {
        // The order matters: the friends have to be there before the blessing for it to reach them
        // too, and the caster's run comes last, after both have been seen.
        yield return Summon(Arrival.OnFoot);
        yield return Bless();
        yield return Run();
    }
}

/// <summary>The victim finds itself elsewhere, and its double fights for the other side.</summary>
public sealed class TreasonOfZavrithVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "mask";

    protected override IEnumerator Show()
    {
        // The victim is sent away before its double grows. The other way round, the double would
        // appear while the victim still stood in its old place.
        yield return Banish();
        yield return Summon(Arrival.Growing);
    }
}

/// <summary>Two change places like fire.</summary>
public sealed class TheQuickeningVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Fire;
    protected override string Thing => "twister";
    /// <summary>
    /// Nobody new arrives here, so there is a Rush and no Summon.
    /// </summary>
    protected override IEnumerator Show() => Rush();
}

public sealed class ShadeAttack_AttackVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Psychic;
    protected override string Thing => "mask";
    /// <summary>
    /// The newcomer starts from the caster, so that it is seen to come out of him and not from
    /// outside the board.
    /// </summary>
    protected override IEnumerator Show() => Summon(Arrival.FromCaster);
}

public sealed class SplitInTwoVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Plasma;
    protected override string Thing => "tendril";
    /// <summary>
    /// The second half comes out of the first, hence the same arrival as for the shade.
    /// </summary>
    protected override IEnumerator Show() => Summon(Arrival.FromCaster);
}

public sealed class SupplyDropVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "barrel";
    protected override IEnumerator Show() => Summon(Arrival.FromSky);
}

public sealed class TreeAncientVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Nature;
    protected override string Thing => "leaf";
    protected override IEnumerator Show() => Summon();
}

public sealed class UnleashGrindomatVisuals : StyledAbilityVisuals
{
    protected override Element? Own => Element.Steel;
    protected override string Thing => "saw";
    /// <summary>
    /// Comes in from a distance, as the brothers in HolyBrothersVisuals do.
    /// </summary>
    protected override IEnumerator Show() => Summon(Arrival.FromFar);
}
