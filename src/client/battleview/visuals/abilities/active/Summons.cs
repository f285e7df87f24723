using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Who joins, and who changes places

[Shows(ActiveAbilityType.Shamblors)]
public sealed class SpawnShamblorsVisuals() : CallingVisuals(Element.Toxic, "hand");

[Shows(ActiveAbilityType.SpawnSkitterlings, ActiveAbilityType.SpawnSkitterlings2, ActiveAbilityType.SpawnSkitterlings3)]
public sealed class SpawnSkitterlingsVisuals() : CallingVisuals(Element.Psychic, "bug", Arrival.OverLand);

public sealed class SporeMineLauncherVisuals() : StyledAbilityVisuals(Element.Nature, "spore")
{
    protected override IEnumerator Show()
    {
        yield return Lay("ring");
        yield return Summon(Arrival.Growing);
    }
}

public sealed class SupremeCommanderVisuals() : CallingVisuals(Element.Plasma, "crown", Arrival.OnFoot);
public sealed class InvocationOfMachineVengeanceVisuals() : CallingVisuals(Element.Energy, "gear", Arrival.OnFoot);
public sealed class FireSpitterVisuals() : CallingVisuals(Element.Fire, "gear", Arrival.FromSky);

public sealed class HatchTadpolesVisuals() : StyledAbilityVisuals(Element.Toxic, "egg")
{
    protected override string Sign => Thing;

    protected override IEnumerator Show()
    {
        yield return Lay("ring");
        yield return Summon(Arrival.Growing);
    }
}

public sealed class HolyBrothersVisuals() : CallingVisuals(Element.Holy, "sword", Arrival.FromFar);

/// <summary>Friends come, all get faster, and the caster is off already.</summary>
public sealed class HurrokVisuals() : StyledAbilityVisuals(Element.Nature, "banner")
{
    protected override IEnumerator Show()
    {
        yield return Summon(Arrival.OnFoot);
        yield return Bless();
        yield return Run();
    }
}

/// <summary>The victim finds itself elsewhere, and its double fights for the other side.</summary>
public sealed class TreasonOfZavrithVisuals() : StyledAbilityVisuals(Element.Psychic, "mask")
{
    protected override IEnumerator Show()
    {
        yield return Banish();
        yield return Summon(Arrival.Growing);
    }
}

/// <summary>Two change places like fire.</summary>
public sealed class TheQuickeningVisuals() : StyledAbilityVisuals(Element.Fire, "boot")
{
    protected override IEnumerator Show() => Rush();
}

public sealed class ShadeAttack_AttackVisuals() : CallingVisuals(Element.Psychic, "mask", Arrival.FromCaster);
public sealed class SplitInTwoVisuals() : CallingVisuals(Element.Plasma, "tendril", Arrival.FromCaster);

/// <summary>An airship brings it, and is gone again.</summary>
public sealed class SupplyDropVisuals() : CallingVisuals(Element.Steel, "barrel", Arrival.FromSky)
{
    private const float Height = 10, FromCorners = 0.4f;

    protected override IEnumerator Show()
    {
        // From whichever side it comes, it is in the middle when the load falls.
        var (start, end) = Utils.Board.Geometry.GetRandomHorizontalLineAcrossBoard(
            Height, straight: true, Caster.Health % 2 == 0 ? AbilityVisualsUtils.BoardEdge.Left : AbilityVisualsUtils.BoardEdge.Right, FromCorners);
        var beyond = (end - start) * 0.6f;
        Utils.Flow.Wait.StartManagedCoroutine(PassAlong(new(start - beyond, end + beyond), "ship"));
        yield return Utils.Flow.Wait.WaitForSeconds(PassTimeOfShip / 2);
        yield return base.Show();
    }
}

public sealed class SummonIceElementalVisuals() : CallingVisuals(Element.Cold, "crystal", Arrival.Growing);
public sealed class ToadstoolVisuals() : CallingVisuals(Element.Toxic, "mushroom");
public sealed class TreeAncientVisuals() : CallingVisuals(Element.Nature, "leaf");
public sealed class UnleashGrindomatVisuals() : CallingVisuals(Element.Steel, "saw", Arrival.FromFar);
