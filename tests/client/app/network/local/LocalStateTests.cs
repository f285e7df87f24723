using KalnMeta;

namespace KalnClient.Tests;

public class LocalStateTests
{
    /// <summary>Before each guild war come a dozen messages as long as a lineup, among short ones. Those may be many.</summary>
    [Theory, InlineData(50_000, 20), InlineData(15_900, 30), InlineData(100, 200)]
    public void WhatWasPushedDoesNotGrowForEver(int length, int kept)
    {
        LocalState state = new(null);
        for (var i = 0; i < 300; i++) state.Push(ChannelType.guildWarPrep, new() { type = "Told", _content = new('x', i % 2 == 0 ? 100 : length) }, 0);
        Assert.Equal(Enumerable.Range(301 - kept, kept).Select(it => (long)it), state.GetPushed(ChannelType.guildWarPrep, 0).Select(it => it.seq));
    }
}
