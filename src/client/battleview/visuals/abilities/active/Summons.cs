/*
 * Shows how units join the battle or change places. Many classes here only choose a way of
 * arrival, either by passing an Arrival value to CallingVisuals or by their base class, and
 * inherit the rest. The others write their own Show and yield the inherited steps one by one, so
 * that each step ends before the next begins. SupplyDrop does both: it starts a flight beside the
 * inherited arrival and delays that arrival to fit.
 */
using System.Collections;
using KalnBattle;

namespace KalnClient;

// Who joins, and who changes places

[Shows(ActiveAbilityType.SpawnSkitterlings, ActiveAbilityType.SpawnSkitterlings2, ActiveAbilityType.SpawnSkitterlings3)]
public sealed class SpawnSkitterlingsVisuals() : CallingVisuals(Arrival.OverLand);

[Shows(ActiveAbilityType.SporeMineLauncher)]
public sealed class SporeMineLauncherVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Lay("ring");
        yield return Summon(Arrival.Growing);
    }
}

[Shows(ActiveAbilityType.FireSpitter)]
public sealed class FireSpitterVisuals() : CallingVisuals(Arrival.FromSky);

[Shows(ActiveAbilityType.HatchTadpoles)]
public sealed class HatchTadpolesVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show()
    {
        yield return Lay("ring");
        yield return Summon(Arrival.Growing);
    }
}

/// <summary>Friends come, all get faster, and the caster is off already.</summary>
[Shows(ActiveAbilityType.Hurrok)]
public sealed class HurrokVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// The order carries the meaning: the friends must have arrived before the blessing, and the
    /// caster runs last.
    /// </summary>
    protected override IEnumerator Show()
    {
        yield return Summon(Arrival.OnFoot);
        yield return Bless();
        yield return Run();
    }
}

/// <summary>The victim finds itself elsewhere, and its double fights for the other side.</summary>
[Shows(ActiveAbilityType.TreasonOfZavrith)]
public sealed class TreasonOfZavrithVisuals : StyledAbilityVisuals
{
    /// <summary>
    /// The victim is moved away before its double grows, so the two steps are seen apart.
    /// </summary>
    protected override IEnumerator Show()
    {
        yield return Banish();
        yield return Summon(Arrival.Growing);
    }
}

/// <summary>Two change places like fire.</summary>
[Shows(ActiveAbilityType.TheQuickening)]
public sealed class TheQuickeningVisuals : StyledAbilityVisuals
{
    protected override IEnumerator Show() => Rush();
}

/// <summary>An airship brings it, and is gone again.</summary>
[Shows(ActiveAbilityType.SupplyDrop)]
public sealed class SupplyDropVisuals() : CallingVisuals(Arrival.FromSky)
{
    private const float Height = 10, FromCorners = 0.4f;

    /// <summary>
    /// The caster's health picks the side, so no extra random choice is needed here: 40 is even and
    /// gives the left edge, 41 gives the right one.
    /// </summary>
    protected override IEnumerator Show()
    {
        // From whichever side it comes, it is in the middle when the load falls.
        var (start, end) = Utils.Board.Geometry.GetRandomHorizontalLineAcrossBoard(
            Height, straight: true, Caster.Health % 2 == 0 ? AbilityVisualsUtils.BoardEdge.Left : AbilityVisualsUtils.BoardEdge.Right, FromCorners);
        // Both ends are moved out by the same amount, which leaves the middle where it was. A line
        // from -10 to 10 has a length of 20, so beyond is 12 and the flight goes from -22 to 22,
        // still around 0.
        var beyond = (end - start) * 0.6f;
        // The flight runs as its own coroutine, so the ship flies on while the load arrives.
        // Yielding it here would hold the load back until the ship is gone.
        Utils.Flow.Wait.StartManagedCoroutine(PassAlong(new(start - beyond, end + beyond), "ship"));
        // Half of the flight time puts the ship at the middle of its way, so this wait must follow
        // PassTimeOfShip if the flight changes.
        yield return Utils.Flow.Wait.WaitForSeconds(PassTimeOfShip / 2);
        yield return base.Show();
    }
}

[Shows(ActiveAbilityType.SummonIceElemental)]
public sealed class SummonIceElementalVisuals() : CallingVisuals(Arrival.Growing);

[Shows(ActiveAbilityType.InvocationOfMachineVengeance)]
public sealed class InvocationOfMachineVengeanceVisuals : CallingOnFootVisuals;
[Shows(ActiveAbilityType.HolyBrothers)]
public sealed class HolyBrothersVisuals : CallingFromFarVisuals;
[Shows(ActiveAbilityType.ShadeAttack_Attack)]
public sealed class ShadeAttack_AttackVisuals : CallingFromCasterVisuals;
[Shows(ActiveAbilityType.SplitInTwo)]
public sealed class SplitInTwoVisuals : CallingFromCasterVisuals;
[Shows(ActiveAbilityType.TreeAncient)]
public sealed class TreeAncientVisuals : CallingFromGroundVisuals;
[Shows(ActiveAbilityType.UnleashGrindomat)]
public sealed class UnleashGrindomatVisuals : CallingFromFarVisuals;
[Shows(ActiveAbilityType.Shamblors)]
public sealed class SpawnShamblorsVisuals : CallingFromGroundVisuals;
[Shows(ActiveAbilityType.SupremeCommander)]
public sealed class SupremeCommanderVisuals : CallingOnFootVisuals;
