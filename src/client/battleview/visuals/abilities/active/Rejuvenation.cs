using KalnBattle;

namespace KalnClient;

[Shows(ActiveAbilityType.Rejuvenation)]
public sealed class RejuvenationVisuals() : StyledAbilityVisuals(Move.Bless)
{
    protected override string SoundName => "heal";

    /// <summary>The light of the ability tells it, so that the unit shows no healing of its own.</summary>
    protected override void Heal(IMessage message)
    {
        if (Views.GetActor(message.EntityId) is { } healed) healed.ExecuteWithoutHealEffect(() => base.Heal(message));
        else base.Heal(message);
    }
}
