/*
 * Adds the inbox to the player's features; the first access builds it and later ones return the
 * same object.
 */
namespace KalnMeta;

public partial interface IPlayerFeatures
{
    IInboxProgression InboxProgression { get; }
}

public partial class UserProgression
{
    public IInboxProgression InboxProgression => field ??= Make(() => new InboxProgression(
        Data.inbox, _services.Save, LootProgression, _services.Server, LiveEventsProgression, _services.Time, _services.Logger));
}
