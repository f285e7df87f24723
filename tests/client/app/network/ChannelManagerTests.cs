using KalnMeta;

namespace KalnClient.Tests;

public class ChannelManagerTests
{
    /// <summary>An event that cannot be used is passed over. Only who waits for another one first takes no more of this channel; all that comes again later.</summary>
    [Theory]
    [InlineData("taken", "guild 1, guild 2, guild 3, user 1, user 2")]
    [InlineData("fails", "guild 1, guild 2, guild 3, user 1, user 2")]
    [InlineData("waits", "guild 1, guild 2, user 1, user 2")]
    public void OneEventKeepsNobodyFromTheOthers(string second, string expected)
    {
        List<string> heard = [];
        ChannelManager channels = new();
        foreach (var channel in (ChannelType[])[ChannelType.guild, ChannelType.user])
        {
            channels.AddChannelEventListener(channel, Answers.Create<IChannelEventHandler>((_, given) =>
            {
                var number = ((EventDto)given[0]).seq;
                heard.Add($"{channel} {number}");
                if (channel != ChannelType.guild || number != 2) return true;
                return second == "fails" ? throw new InvalidOperationException("broken") : second == "taken";
            }));
        }
        channels.HandleOnMessageFromConnectionReceived("no message");
        channels.HandleOnMessageFromConnectionReceived(
            """{ "events": { "test": [{ "seq": 1 }], "guild": [{ "seq": 1 }, { "seq": 2 }, { "seq": 3 }], "user": [{ "seq": 1 }, { "seq": 2 }] } }""");
        Assert.Equal(expected, string.Join(", ", heard));
    }
}
