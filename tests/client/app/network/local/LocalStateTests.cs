using KalnMeta;
using Newtonsoft.Json.Linq;

namespace KalnClient.Tests;

public class LocalStateTests
{
    [Fact]
    public void ADamagedFileCostsNoChange()
    {
        var folder = Directory.CreateTempSubdirectory("kaln-state").FullName;
        LocalState state = new(folder);
        state.Write();
        state.Take(new Dictionary<string, JToken> { ["guild"] = "joined" });
        state.Write();
        // One after the other, so each has to be written again in time.
        foreach (var name in new[] { "localbackend.json", "localbackend.json.bak", "localbackend.json" })
        {
            File.WriteAllText(Path.Combine(folder, name), "{");
            state = new(folder);
            Assert.Equal("joined", (string?)state.Values["guild"]);
            state.Write();
        }
        Directory.Delete(folder, true);
    }

    /// <summary>Before each guild war come a dozen messages as long as a lineup, among short ones. Those may be many.</summary>
    [Theory, InlineData(50_000, 20), InlineData(15_900, 30), InlineData(100, 200)]
    public void WhatWasPushedDoesNotGrowForEver(int length, int kept)
    {
        LocalState state = new(null);
        for (var i = 0; i < 300; i++) state.Push(ChannelType.guildWarPrep, new() { type = "Told", _content = new('x', i % 2 == 0 ? 100 : length) }, 0);
        Assert.Equal(Enumerable.Range(301 - kept, kept).Select(it => (long)it), state.GetPushed(ChannelType.guildWarPrep, 0).Select(it => it.seq));
    }
}
