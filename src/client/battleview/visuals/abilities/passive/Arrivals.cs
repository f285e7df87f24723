/*
 * Shows units that are summoned, hatch, bail out, fly home or trade places. Most classes only hand
 * an element, the name of a thing and sometimes an Arrival to the constructor of their base, which
 * does the playing. The two dragon egg classes override properties instead, since their element
 * depends on Name. Bailing out and flying home have coroutines of their own, in which the yielded
 * steps set the order.
 */
#nullable disable annotations // anyone who takes part may be missing
using System.Collections;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

// Who joins, hatches, grows up, or changes places

public sealed class EggLayerVisuals() : SummoningVisuals(Element.Holy, "egg", Arrival.FromCaster);
public sealed class LifeblossomVisuals() : SummoningVisuals(Element.Nature, "leaf", Arrival.Growing);
public sealed class RaiseSkeletonsVisuals() : SummoningVisuals(Element.Psychic, "skull");
public sealed class RoyalGuardVisuals() : SummoningVisuals(Element.Holy, "crown", Arrival.OnFoot);
[Shows(TriggeredAbilityType.SerpentsVengeance)]
public sealed class SerpentVengeanceVisuals() : SummoningVisuals(Element.Toxic, "tendril", Arrival.FromCaster);

/// <summary>
/// One class serves the three stages and their Npc twins, so all six types share the same look and
/// grow in place.
/// </summary>
[Shows(
    TriggeredAbilityType.KelpwenEggEvolution, TriggeredAbilityType.KelpwenTadpoleEvolution, TriggeredAbilityType.KelpwenFrogEvolution,
    TriggeredAbilityType.KelpwenNpcEggEvolution, TriggeredAbilityType.KelpwenNpcTadpoleEvolution, TriggeredAbilityType.KelpwenNpcFrogEvolution)]
public sealed class KelpwenEvolutionVisuals() : SummoningVisuals(Element.Toxic, "fish", Arrival.Growing);

[Shows(TriggeredAbilityType.DragonEggRed, TriggeredAbilityType.DragonEggBlue, TriggeredAbilityType.DragonEggGreen, TriggeredAbilityType.DragonEggBlack)]
public sealed class DragonEggVisuals : StyledPassiveVisuals
{
    /// <summary>
    /// Four types share this class, so the element can't be a fixed constructor argument. It is
    /// worked out from Name whenever it is read.
    /// </summary>
    protected override Element? Own => DragonCryVisuals.ColorOf(Name);
    protected override string Thing => "egg";
    protected override IEnumerator Show() => Summon(Arrival.Growing);
}

[Shows(TriggeredAbilityType.EggLayingRed, TriggeredAbilityType.EggLayingBlue, TriggeredAbilityType.EggLayingGreen, TriggeredAbilityType.EggLayingBlack)]
public sealed class EggLayingVisuals : StyledPassiveVisuals
{
    protected override Element? Own => DragonCryVisuals.ColorOf(Name);
    protected override string Thing => "egg";
    /// <summary>
    /// The arrival is what differs from DragonEggVisuals: the newcomer starts from the caster
    /// instead of growing.
    /// </summary>
    protected override IEnumerator Show() => Summon(Arrival.FromCaster);
}

/// <summary>Out of the wreck in a high arc. It stays where it was.</summary>
public sealed class EjectEjectVisuals() : StyledPassiveVisuals(Element.Fire, "rocket")
{
    protected override bool IsAlwaysSeen => GetGroupMessage(GroupType.EjectEject) != null;

    protected override IEnumerator Show()
    {
        ShowAt(Caster, "crash", 0.7f);
        // The flight is waited for, so the newcomer doesn't start to grow before the arc has
        // ended.
        yield return Fly();
        yield return Summon(Arrival.Growing);
        ShowAt(Caster, "bless");
    }
}

/// <summary>When all is over it flies home.</summary>
public sealed class DragonFlyAwayVisuals() : StyledPassiveVisuals(Element.Fire, "wings")
{
    private const float FlightTime = 1.5f, Height = 12, FadeTime = 0.4f;
    protected override bool IsAlwaysSeen => true;

    protected override IEnumerator Show()
    {
        if (Caster.IsNullOrDisposed() || Caster.IsDead()) yield break;
        Caster.HideHealthAndArmorBar(1);
        ShowAt(Caster, "dust", 1.6f);
        Caster.SetAnimatorParameter("Move", true);
        var start = Caster.Position;
        // The goal is as far up as it is forward: from (0, 0, 0) with forward (0, 0, 1) it is (0,
        // 12, 12). The move gets 1.5 - 0.4 = 1.1 seconds, and the fade after it fills up the rest
        // of FlightTime.
        yield return Utils.Actions.Move.MoveUnitViewVisuallyLinear(Caster, start, start + Caster.Transform.Forward * Height + new Vector3(0, Height, 0), FlightTime - FadeTime);
        Utils.Effects.Fade.FadeOut(Caster, FadeTime);
        // FadeOut isn't yielded, so this wait keeps Show from ending before the fade does.
        yield return Utils.Flow.Wait.WaitForSeconds(FadeTime);
    }
}

[Shows(TriggeredAbilityType.RoyalGuard_Summon_Protect)]
public sealed class RoyalGuardProtectVisuals() : StyledPassiveVisuals(Element.Holy, "shield")
{
    protected override IEnumerator Show() => Swap();
}

public sealed class ShadewalkerAbilityVisuals() : SteppingVisuals(Element.Psychic, "mask");
public sealed class ShiftingSandsMovementVisuals() : SteppingVisuals(Element.Holy, "twister");
public sealed class TeleportTileVisuals() : SteppingVisuals(Element.Plasma, "twister");
