/*
 * Checks how ReplayContainer gets at a recording, from pasted text or by its id, and what it then
 * puts on the clipboard. One serialized replay serves all the tests; the theory recognises it by
 * its seed, the others by its exact text.
 */
using Engine;
using KalnBattle;
using KalnMeta;

namespace KalnClient.Tests;

public class ReplayContainerTests
{
    private static readonly string _recording = ReplaySerializer.SerializeReplay(new() { RngSeed = 7 }, optimize: false);

    /// <summary>From a file, a chat, or a chat that cut it into pieces.</summary>
    [Theory]
    [InlineData("{0}", true)]
    [InlineData("Look at this:\n{0}\nIt hangs.", true)]
    [InlineData("Error\n at A\n at B\n at C\n at D\n at E\n\n{0}", true)]
    [InlineData("Replay {0}", true)]
    [InlineData("Battle_Replay_2\n{2}\nBattle_Replay_1\n{1}\nBattle_Replay_3\n{3}", true)]
    [InlineData("Battle_Replay_two\n{2}\nBattle_Replay_1\n{1}\nBattle_Replay_3\n{3}", false)]
    [InlineData("1\n2\n3\n4\n{0}\n6", false)]
    public void ARecordingIsFoundInWhatWasPasted(string text, bool isFound)
    {
        // The division drops the remainder and the last piece takes it: 100 letters become 33, 33
        // and 34.
        var third = _recording.Length / 3;
        // {0} is the whole recording, {1} to {3} are its pieces in their true order, which the
        // chat may have shuffled.
        var input = string.Format(text, _recording, _recording[..third], _recording[third..(2 * third)], _recording[(2 * third)..]);
        // The versions are candidates, tried in turn until one can be read, so a wrong candidate
        // has to give a null Replay and not an exception.
        var found = ReplayContainer.GetReplayStringVersions(input).Select(version => ReplaySerializer.DeserializeReplay(version).Replay).FirstOrDefault(replay => replay != null);
        Assert.Equal(isFound ? 7 : null, found?.RngSeed);
    }

    [Fact]
    public void WhatStoodAroundARecordingIsNeitherCopiedNorSent()
    {
        using World world = new(new(1080, 1920));
        var panel = new SceneObject("Panel", typeof(RectTransform)).Add<ReplayContainer>();
        // The clipboard must hold the bare recording afterwards, without the two sentences.
        panel.SetReplay($"Look at this:\n{_recording}\nIt hangs.");
        panel.OnCopyResultToClipboard();
        Assert.Equal(_recording, Devices.Clipboard);
    }

    [Fact]
    public void ARecordingCanBeFetchedByItsTypedId()
    {
        using World world = new(new(1080, 1920));
        var panel = new SceneObject("Panel", typeof(RectTransform)).Add<ReplayContainer>();
        var (id, asked) = ("0b7c2f6e-1d53-4c89-9a77-112233445566", "");
        panel.Init(Answers.Create<IReplayProgression>((_, arguments) =>
        {
            // The callback runs before the fetch returns, so the recording is there as soon as
            // OnFetch is done.
            asked = (string)arguments[0];
            ((IReplayProgression.OnFetchTestReplayResult)arguments[1])(FetchReplayResult.Success, _recording);
            return null;
        }));
        // Typed letter by letter, so that the field also goes through every unfinished id.
        foreach (var letter in id) panel.replayInput.Text += letter;
        panel.OnFetch();
        panel.OnCopyResultToClipboard();
        Assert.Equal((id, _recording), (asked, Devices.Clipboard));
    }
}
