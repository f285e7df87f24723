using System.Text;
using KalnCore;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace KalnBattle.Tests;

public class ReplaySerializerTests
{
    private static Replay Recorded()
    {
        var replay = new Replay
        {
            RngSeed = 7,
            MetaData = new(GameMode.PvP, "data", null) { BattleVersion = "3" },
            BattleConfiguration = new() { Id = "b", Board = new() { Id = "flat" }, StartingActions = [new EndTurnMessage()] },
            RecordedPlayerIds = [(PlayerId)11],
            StartingTimestamp = 50_000,
        };
        replay.AddMessage(new ExternalPlayerMessage(new MoveUnitMessage((EntityId)4, [new(1, 2)], false)), 150_000);
        replay.Messages[0].OutputStream = "moved";
        replay.Messages[0].RngEvents = [new() { Event = "Next", Output = "3", StackTrace = "a" }];
        replay.Messages[0].SimulationRequestMessages = [new GetMachineZoneOfTerrorRequestMessage { MachineId = (EntityId)9 }];
        replay.AddInteraction(new EmoteMessage { EmoteIndex = 2 }, 60_000);
        replay.SetDefeatedUnits([new() { ConfigId = "A:1" }]);
        return replay;
    }

    [Fact]
    public void AReplaySurvivesAsText()
    {
        var replay = Recorded();
        var read = ReplaySerializer.DeserializeReplay(ReplaySerializer.SerializeReplay(replay, optimize: false), "3");
        Assert.Null(read.Error);
        Assert.Single(replay.BattleConfiguration!.StartingActions);

        var json = JObject.Parse(read.Json!);
        Assert.Equal("PvP", (string?)json["MetaData"]!["Mode"]);
        Assert.Equal(3, (int)json["Messages"]![0]!["Message"]!["MessageType"]!);
        Assert.IsType<EndTurnMessage>(Assert.Single(read.Replay!.BattleConfiguration!.StartingActions));
        Assert.Equal("A:1", read.Replay.Result.UnitsDefeated![0].ConfigId);
        Assert.Equal(2, Assert.IsType<EmoteMessage>(read.Replay.Interactions[0].InteractionMessage).EmoteIndex);
        Assert.Equal((EntityId)9, Assert.IsType<GetMachineZoneOfTerrorRequestMessage>(read.Replay.Messages[0].SimulationRequestMessages[0]).MachineId);
        Assert.Equal("10ms ExternalPlayerMessage(MoveUnitMessage(UnitId: 4, To: 1/2, SkipFlags: False))", read.Replay.Messages[0].ToString());
        Assert.Equal(read.Json, ReplaySerializer.DeserializeReplay(" " + read.Json).Json);
    }

    [Fact]
    public void AnOptimizedReplayKnowsItsBoardByName()
    {
        var replay = Recorded();
        var read = ReplaySerializer.DeserializeReplay(ReplaySerializer.SerializeReplay(replay, optimize: true)).Replay!;
        Assert.Equal("flat", read.BoardId);
        Assert.Null(read.BattleConfiguration!.Board);
        Assert.NotNull(replay.BattleConfiguration!.Board);
    }

    [Theory]
    [InlineData("not a replay", null, "Converting from Base64\n")]
    [InlineData("AAAA", null, "Decompressing Gzip\n")]
    [InlineData("{\"RngSeed\": 1, ", null, "Deserializing Json\n")]
    [InlineData("{\"Messages\": [{}]}", null, "Creating Replay Object\n")]
    [InlineData("{\"Interactions\": [{\"Message\": {\"MessageType\": 2}}]}", null, "Creating Replay Object\n")]
    [InlineData("{}", "3", "Replay battleVersion (null) is not the expected (3)")]
    public void WhatIsNoReplayIsRefused(string text, string? version, string error)
    {
        var read = ReplaySerializer.DeserializeReplay(text, version);
        Assert.Null(read.Replay);
        Assert.StartsWith(error, read.Error);
    }

    private static string Repeat(string text, int times) => new StringBuilder(text.Length * times).Insert(0, text, times).ToString();
    private static string Within(string message, int levels) => Repeat("{'Name': 'AiContainerMessage', 'Message': ", levels) + message + Repeat("}", levels);
    private static string Recording(string message, int times = 1) => $"{{'Messages': [{Repeat($"{{'Message': {{'MessageJson': {JsonConvert.ToString(message)}}}}},", times)}]}}";

    /// <summary>A recording is compressed, so a few kilobytes can hold millions of records, numbers or letters.</summary>
    public static TheoryData<string, string> Bombs => new()
    {
        { "units", $"{{'BattleConfiguration': {{'Units': [{Repeat("{},", 600_000)}]}}}}" },
        { "numbers", $"{{'BattleConfiguration': {{'Player': {{'TurnOrder': [{Repeat("1,", 7_000_000)}]}}}}}}" },
        { "records deep inside", Recording(Within($"{{'Targets': [{Repeat("{},", 490_000)}]}}", 58)) },
        { "numbers deep inside", Recording(Within($"{{'Targets': [{Repeat("1,", 490_000)}]}}", 58)) },
        { "many messages", Recording("{}", 600_000) },
        { "many large messages", Recording(Within($"{{'Targets': [{Repeat("{},", 9_000)}]}}", 58), 500) },
        { "a large question", $"{{'Messages': [{{'SimulationRequestMessages': [{{'Name': 'HasValidTargetsRequestMessage', 'AttackerTileIds': [{Repeat("1,", 5_000_000)}]}}]}}]}}" },
        { "the same name again and again", Recording($"{{{string.Concat(Enumerable.Range(0, 20_000).Select(number => $"'{number}': 1,"))}{Repeat("'19999': 1,", 50_000)}}}") },
        { "a long number", $"{{'RngSeed': {Repeat("9", 30_000_000)}}}" },
    };

    /// <summary>Allocated bytes are counted and not seconds, which depend on what else the machine does.</summary>
    [Theory, MemberData(nameof(Bombs))]
    public void AShortTextThatWouldFillTheMemoryIsRefused(string what, string json)
    {
        var text = Convert.ToBase64String(ZipUtil.GzipCompress(json));
        Assert.InRange(text.Length, 0, 1 << 20);
        var before = GC.GetAllocatedBytesForCurrentThread();
        var read = ReplaySerializer.DeserializeReplay(text);
        Assert.InRange((GC.GetAllocatedBytesForCurrentThread() - before) >> 20, 0, 400);
        Assert.True(read is { Replay: null, Error: { Length: < 5000 } error } && error.Contains(what.StartsWith("the same") ? "already exists" : "No game writes"), $"{what}: {read.Error}");
    }

    [Theory]
    [InlineData(0.5)]
    [InlineData(0.99)]
    public void ATruncatedReplayIsRefused(double part)
    {
        string text = ReplaySerializer.SerializeReplay(Recorded(), optimize: false);
        var read = ReplaySerializer.DeserializeReplay(text[..((int)(text.Length * part) / 4 * 4)]);
        Assert.StartsWith("Decompressing Gzip\n", read.Error);
    }
}
