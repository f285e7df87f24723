using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

// Moves of abilities that react to actions of others.
public abstract partial class AbilityMoves
{
    private const float RiseTime = 0.25f, FadeTime = 0.2f;

    /// <summary>Shows the shield around the unit before its amount.</summary>
    protected ShieldView? AddShield() => AddShield(Utils.Stream.Messages.GetShieldMessage());

    protected ShieldView? AddShield(StepMessage? step) => step is { WasExecuted: false } ? RaiseShield(step) : null;

    protected ShieldView? RaiseShield(StepMessage step) => Utils.Board.Units.Get(step) is not { } unit ? null
        : Utils.Effects.Instantiate.InstantiateShield(unit, ShieldArt.Get(unit.IsMultiTile, isFriendly: step.Tags.GetValueOrDefault(TagKey.UnitStats_ShieldIsFriendly, 1) == 1));

    /// <summary>Lets a dead unit stand up in gathering light.</summary>
    protected IEnumerator Revive()
    {
        foreach (var group in RootGroup.GetGroupMessagesRecursively([GroupType.ReviveUnit, GroupType.ResurrectUnit]).ToArray())
        {
            if (group.WasExecuted || !IsOwn(group)) continue;
            yield return PlayWhatComesBefore(group);
            var place = group.GetStepMessage(StepType.Resurrect) is { } step ? Utils.Board.Tiles.GetTileFromMoveMessage(step) : PlaceOf(group);
            _told.Add(PlaceOf(group));
            ShowThing(place, Gesture.Spring);
            ShowAt(place, "bless", 1.1f);
            yield return Utils.Flow.Wait.WaitForSeconds(RiseTime);
            yield return Utils.Flow.Execute.ExecuteAndWaitForMessages(group);
        }
    }

    /// <summary>Passes a hit on from its first target to the unit that takes it instead.</summary>
    protected IEnumerator Divert()
    {
        var transfer = GetStepMessage(StepType.TransferDamage);
        var from = (transfer == null ? Utils.Stream.Info.GetUnit(TagKey.Custom_Unit_Id) : Utils.Stream.Info.GetUnit(transfer, TagKey.Original_Target_Id)) ?? Caster;
        foreach (var unit in Left.GroupBy(target => target.EntityId).Select(unit => unit.ToArray()).ToArray())
        {
            var place = PlaceOf(unit[0]);
            if (place != null && !from.IsNullOrDisposed() && place != from)
            {
                Shine(StyledVisualsExtensions.MiddleOf(from), place, 1.2f);
                yield return Utils.Flow.Wait.WaitForSeconds(LinkTime);
            }
            foreach (var target in unit) Strike(target, "burst", 0.8f);
        }
    }

    /// <summary>Throws pieces from one place to all others, including empty tiles.</summary>
    /// <param name="pause">The seconds between two pieces; 0 throws all at the same time.</param>
    protected IEnumerator Scatter(IBoardElementView? from, float pause = 0)
    {
        from ??= Caster;
        if (from is null or AUnitView { IsDisposed: true }) yield break;
        var (flying, start) = (0, StyledVisualsExtensions.MiddleOf(from));
        foreach (var (place, targets) in GetPlaces())
        {
            flying++;
            Utils.Effects.Projectiles.SpawnProjectile(
                AbilityArt.Light(Element, IsHurled ? Thing : ""), start, StyledVisualsExtensions.MiddleOf(place), onHit: _ =>
                {
                    if (targets.Length == 0) ShowAt(place, "dust", 0.7f);
                    foreach (var target in targets) Strike(target, "burst", 0.75f);
                }, onFinish: () => flying--);
            if (pause > 0) yield return Utils.Flow.Wait.WaitForSeconds(pause);
        }
        yield return Utils.Flow.Wait.WaitWhile(() => flying > 0);
    }

    /// <summary>Turns the units to the caster one after the other.</summary>
    protected IEnumerator TurnHere(IEnumerable<UnitView> units)
    {
        foreach (var unit in units.ToArray()) yield return Utils.Actions.Rotate.WaitForUnitRotation(unit, Caster);
    }

    /// <summary>Lets all moved units disappear and appear at their destinations at the same time.</summary>
    protected IEnumerator Swap()
    {
        var moves = AbilityVisualsUtils.StreamMessages.GetMoves(RootGroup);
        if (moves.Count == 0) yield break;
        yield return PlayWhatLeadsTo(moves[0]);
        var left = 0;
        foreach (var unit in moves.GroupBy(step => step.EntityId).ToArray())
        {
            if (Utils.Board.Units.Get(unit.Key) is not { IsDisposed: false } view) continue;
            left++;
            _told.Add(view);
            ShowAt(view, "warp");
            Utils.Flow.Wait.StartManagedCoroutine(Go(view, [.. unit]));
        }
        yield return Utils.Flow.Wait.WaitWhile(() => left > 0);

        IEnumerator Go(UnitView unit, List<StepMessage> steps)
        {
            yield return Utils.Actions.Move.TeleportUnit(unit, steps, FadeTime, 0, () => Materialize(unit));
            left--;
        }
    }
}
