/*
 * Frame for effects that add further hits to an attack. ExecuteAdditionalHitsInternal collects the
 * damage messages and passes them to Hit, which each concrete class fills in. HitWhenIdle and
 * Strike are the shared building blocks: wait for the unit to come to rest, then execute the
 * messages one after the other.
 */
using System.Collections;
using Art;
using KalnBattle;

namespace KalnClient;

/// <summary>The base for effects with additional hits. Animations continue after the method has ended, and hits that are left out are played afterwards.</summary>
public abstract class AdditionalHitsVisuals : DefaultUnitEffectVisuals
{
    protected const float Pause = 0.1f;

    protected override IEnumerator ExecuteAdditionalHitsInternal(GroupMessage groupMessage)
    {
        var damage = groupMessage.GetGroupMessages(GroupType.Damage);
        if (damage.Count > 0) yield return Hit(damage);
    }

    /// <summary>
    /// Called with at least one message, so implementations may read damage[0].
    /// </summary>
    protected abstract IEnumerator Hit(List<GroupMessage> damage);

    /// <summary>
    /// The optional action runs once, after the waits and before the first strike. Three hits take
    /// 0.1 + 3 * 0.1 = 0.4 s from the moment the unit is idle.
    /// </summary>
    protected IEnumerator HitWhenIdle(List<GroupMessage> damage, Element element, Action? before = null)
    {
        yield return Utils.Flow.Wait.WaitForIdle(TargetUnit);
        yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        before?.Invoke();
        yield return Strike(damage, element);
    }

    protected IEnumerator Strike(List<GroupMessage> damage, Element element)
    {
        foreach (var hit in damage)
        {
            // Looked up and marked before the message is executed, while this hit has not yet
            // changed the unit.
            this.ShowAt(Utils.Board.Units.Get(hit), "slash", element, 0.8f);
            Utils.Flow.Execute.ExecuteMessage(hit);
            yield return Utils.Flow.Wait.WaitForSeconds(Pause);
        }
    }
}

[Shows(EffectType.InfernalPacts_AdditionalHits)]
public sealed class InfernalPactsEffectVisuals : AdditionalHitsVisuals
{
    protected override IEnumerator Hit(List<GroupMessage> damage) => HitWhenIdle(damage, Element.Fire);
}

[Shows(EffectType.SorcerousFacade_AdditionalHits)]
public sealed class SorcerousFacadeEffectVisuals : AdditionalHitsVisuals
{
    protected override IEnumerator Hit(List<GroupMessage> damage) => HitWhenIdle(damage, Element.Psychic);
}
