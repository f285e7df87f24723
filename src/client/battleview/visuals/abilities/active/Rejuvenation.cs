using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(ActiveAbilityType.Rejuvenation)]
public sealed class RejuvenationVisuals() : StyledAbilityVisuals(Move.Bless)
{
    protected override string SoundName => "heal";

    protected override IEnumerator Show()
    {
        // A unit without wounds only gets its ability back.
        var hasWounded = GetStepMessagesRecursively(StepType.HealInfo).Count > 0;
        var refreshed = hasWounded ? null : GetStepMessagesRecursively(StepType.ChangeAbility).Select(step => Utils.Board.Units.Get(step)).LastOrDefault(unit => unit != null && unit != Caster);
        return refreshed == null ? base.Show() : this.Send([(refreshed, "bless")], Element);
    }

    /// <summary>The ability's light shows the healing, so the unit's own effect is left out.</summary>
    protected override void Heal(IMessage message)
    {
        if (Views.GetActor(message.EntityId) is { } healed) healed.ExecuteWithoutHealEffect(() => base.Heal(message));
        else base.Heal(message);
    }
}
