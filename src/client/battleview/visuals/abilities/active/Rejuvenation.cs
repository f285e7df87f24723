using System.Collections;
using KalnBattle;

namespace KalnClient;

[Shows(ActiveAbilityType.Rejuvenation)]
public sealed class RejuvenationVisuals() : StyledAbilityVisuals(Move.Bless)
{
    protected override string SoundName => "heal";

    protected override IEnumerator Show()
    {
        // Whoever is unhurt only gets his ability back.
        var hasWounded = GetStepMessagesRecursively(StepType.HealInfo).Count > 0;
        var refreshed = hasWounded ? null : GetStepMessagesRecursively(StepType.ChangeAbility).Select(step => Utils.Board.Units.Get(step)).LastOrDefault(unit => unit != null && unit != Caster);
        return refreshed == null ? base.Show() : this.Send([(refreshed, "bless")], Element);
    }

    /// <summary>The light of the ability tells it, so that the unit shows no healing of its own.</summary>
    protected override void Heal(IMessage message)
    {
        if (Views.GetActor(message.EntityId) is { } healed) healed.ExecuteWithoutHealEffect(() => base.Heal(message));
        else base.Heal(message);
    }
}
