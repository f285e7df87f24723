/*
 * Creates the handler of the player's channel when it is first read and keeps it for later reads.
 */
namespace KalnMeta;

public partial class UserProgression
{
    internal UserChannelProgression UserChannel => field ??= Make(() => new UserChannelProgression(_contacts.Channels, _services, this, Data.guildWar));
}
