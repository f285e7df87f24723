/*
 * Checks sound sources, event banks, loudness and echoes without a sound device. Banks are written
 * as JSON into a folder that belongs to the test and are loaded through Load, which steps the
 * world until the answers are in. Posted events reach the mixer and send their end notices while
 * the world steps, so most checks post, step and then look at a log or at mixed samples. Hear
 * mixes by hand at 8000 samples a second, the rate of the clips used here.
 */
namespace Engine.Tests;

public sealed class SoundTests : IDisposable
{
    /// <summary>"short" is silent; each sample of "long" is 0.5.</summary>
    private const string Bank = """
        {"events": {"short": {"samples": "AAAAAAAAAAA=", "rate": 8000, "volume": "Sfx"}, "bad": {"recipe": "no such sound"}, "end": {"stop": "long", "fade": 100}, "long": {"samples": "AEAAQABAAEA=", "rate": 8000, "loop": true, "volume": "Music"}},
         "states": {"Mix": {"Popup": {"Music": -20}}}}
        """;

    private readonly string _folder = Directory.CreateTempSubdirectory("kaln-sound").FullName;

    public void Dispose() => Directory.Delete(_folder, true);

    private string Write(string name, string text)
    {
        string file = Path.Combine(_folder, name + ".json");
        File.WriteAllText(file, text);
        return file;
    }

    /// <summary>
    /// True only if each of the calls was answered with success. Answers arrive while the world
    /// steps, so waiting without stepping would not end well.
    /// </summary>
    private static bool Load(World world, string file, int times = 1)
    {
        var answers = new List<bool>();
        for (int i = 0; i < times; i++)
            SoundBanks.Load(file, answers.Add);
        Beside.Wait(() => answers.Count == times, () => world.Step());
        Assert.Equal(times, answers.Count);
        return answers.TrueForAll(a => a);
    }

    /// <summary>
    /// Returns the last sample of the second buffer, so a change of loudness that glides through
    /// the first is not measured.
    /// </summary>
    private static float Hear(World world)
    {
        var buffer = new float[512];
        // Loudness settles within one buffer.
        world.Part<Mixer>().Mix(buffer, 8000);
        world.Part<Mixer>().Mix(buffer, 8000);
        return buffer[^1];
    }

    [Fact]
    public void SourcesEndAfterTheirLengthWithoutADevice()
    {
        using var world = new World(new(1, 1));
        var source = new SceneObject("Source").Add<AudioSource>();
        source.Clip = new AudioClip(new float[4000], 8000);
        source.Pitch = 2;
        source.Play(delay: 0.25f);
        int frames = 0;
        for (; source.Playing && frames < 100; frames++)
            world.Step();
        // 4000 samples at 8000 a second last 0.5 s, at double pitch 0.25 s. With the delay that
        // makes 0.5 s, or 30 steps of 1/60 s. The limit of 100 keeps a source that never ends from
        // hanging the test.
        Assert.Equal(30, frames);
        source.Loop = true;
        source.Play();
        for (int i = 0; i < 100; i++)
            world.Step();
        Assert.True(source.Playing);
        source.SceneObject.SetActive(false);
        Assert.False(source.Playing);
    }

    [Fact]
    public void EventsEndWithANoticeAndStopEventsFade()
    {
        using var world = new World(new(1, 1));
        Assert.True(Load(world, Write("battle", Bank)));
        SceneObject emitter = new("Emitter"), other = new("Other");
        var log = new List<string>();
        // Zero means that there is no such event. "bad" exists but names a missing recipe, so it
        // gets a number and its notice still comes.
        Assert.Equal(0u, SoundBanks.Post("unknown", emitter, null));
        // Nobody waits for ever for a sound that cannot be made.
        Assert.NotEqual(0u, SoundBanks.Post("bad", emitter, () => log.Add("bad")));
        Beside.Wait(() => log.Count > 0, () => world.Step());
        Assert.Equal(["bad"], log);
        log.Clear();
        Assert.NotEqual(0u, SoundBanks.Post("short", emitter, () => log.Add("short")));
        SoundBanks.Post("long", emitter, () => log.Add("long"));
        SoundBanks.Post("long", other, () => log.Add("other"));
        SoundBanks.OutputPaused = true;
        world.Step();
        // Paused output holds back what was already posted, so even "short" has not ended yet. A
        // short sound that is posted during the pause is dropped, and its notice comes while the
        // pause lasts.
        Assert.Empty(log);
        // All that the game plays meanwhile would come at once otherwise.
        SoundBanks.Post("short", other, () => log.Add("unheard"));
        world.Step();
        world.Step();
        Assert.Equal(["unheard"], log);
        log.Clear();
        SoundBanks.OutputPaused = false;
        world.Step();
        Assert.Equal(["short"], log);
        SoundBanks.Post("end", emitter, null);
        // The fade of 100 is in milliseconds: five steps make about 83 ms, too few, and two more
        // make about 117 ms. "other" stays out of the log because the stop event reaches only the
        // emitter that it was posted on.
        for (int i = 0; i < 5; i++)
            world.Step();
        Assert.Equal(["short"], log);
        for (int i = 0; i < 2; i++)
            world.Step();
        Assert.Equal(["short", "long"], log);
        EngineObject.DestroyNow(other);
        world.Step();
        Assert.Equal(["short", "long", "other"], log);
    }

    [Fact]
    public void ParametersAndStatesSetTheLoudness()
    {
        using var world = new World(new(1, 1));
        Assert.True(Load(world, Write("music", Bank)));
        SoundBanks.Post("long", new SceneObject("Emitter"), null);
        world.Step();
        Assert.Equal(0.5f, Hear(world), 3);
        SoundBanks.SetParameter("Music", -20);
        // The parameter that an event names as its volume is in decibels: -20 is a tenth, so 0.5
        // becomes 0.05.
        Assert.Equal(0.05f, Hear(world), 3);
        SoundBanks.SetState("Mix", "Popup");
        // A state glides in, so nothing has changed yet. After 60 steps its -20 has joined the -20
        // of the parameter, and 0.5 times 0.01 gives 0.005.
        Assert.Equal(0.05f, Hear(world), 3);
        for (int i = 0; i < 60; i++)
            world.Step();
        Assert.Equal(0.005f, Hear(world), 4);
        SoundBanks.SetParameter("Music", -200);
        Assert.Equal(0, Hear(world));
    }

    /// <summary>Many may be struck at once, and much may sound together.</summary>
    [Theory, InlineData("hit hit", 0.5f, 0.5f), InlineData("hit fall", 0.75f, 0.99f)]
    public void ALoudMomentHurtsNobodysEars(string events, float least, float most)
    {
        using var world = new World(new(1, 1));
        // 4000 samples last half a second, longer than the two buffers that Hear mixes. The blanks
        // between the closing braces below are needed, as two braces in a row would end an insert.
        string samples = Convert.ToBase64String([.. Enumerable.Repeat((byte[])[0, 0x40], 4000).SelectMany(it => it)]), sound = $$"""{"samples": "{{samples}}", "rate": 8000}""";
        Assert.True(Load(world, Write("battle", $$"""{"events": {"hit": {{sound}}, "fall": {{sound}} } }""")));
        var emitter = new SceneObject("Emitter");
        foreach (string name in events.Split(' '))
            SoundBanks.Post(name, emitter, null);
        world.Step(0.001f);
        Assert.InRange(MathF.Round(Hear(world), 3), least, most);
    }

    [Fact]
    public void ABankLoadedTwiceIsUnloadedTwice()
    {
        using var world = new World(new(1, 1));
        var emitter = new SceneObject("Emitter");
        // The bank goes by its file name without the ending, and its loads are counted: the first
        // Unload leaves the events in place, the second takes them away.
        Assert.True(Load(world, Write("twice", Bank), 2));
        SoundBanks.Unload("twice");
        Assert.NotEqual(0u, SoundBanks.Post("short", emitter, null));
        SoundBanks.Unload("twice");
        Assert.Equal(0u, SoundBanks.Post("short", emitter, null));
        // An empty file, a bank without events and samples that cannot be decoded are answered
        // with false, not with an exception. So is a missing file.
        foreach (string broken in (string[])["", "{}", """{"events": {"a": {"samples": "?"}}}"""])
            Assert.False(Load(world, Write("broken", broken)));
        Assert.False(Load(world, "/no/such/bank.json"));
    }

    [Fact]
    public void ALoopBeginsOnceItIsMadeAndCanBeStoppedBefore()
    {
        using var world = new World(new(1, 1));
        using var ready = new ManualResetEventSlim();
        // The bank's recipe "slow loop" is looked up under "sound:". It blocks until ready is set,
        // so it has to run on another thread than the test, or the steps below would hang.
        Recipes.Family("sound:slow loop", _ =>
        {
            ready.Wait();
            return new AudioClip([0.5f, 0.5f, 0.5f, 0.5f], 8000);
        });
        Assert.True(Load(world, Write("loops", """{"events": {"song": {"recipe": "slow loop", "loop": true}}}""")));
        var emitter = new SceneObject("Emitter");
        int ended = 0;
        uint first = SoundBanks.Post("song", emitter, () => ended++);
        SoundBanks.Post("song", emitter, () => ended++);
        world.Step();
        Assert.Equal((0f, 0), (Hear(world), ended));
        // The first song is stopped before its clip exists. There is nothing to fade, so its
        // notice comes with the next step instead of after 100 ms.
        SoundBanks.Stop(first, 100);
        world.Step();
        Assert.Equal(1, ended);
        ready.Set();
        Beside.Wait(() => Hear(world) != 0, () => world.Step());
        Assert.Equal(0.5f, Hear(world), 3);
        // The second song loops on, so no other notice has come.
        Assert.Equal(1, ended);
    }

    [Fact]
    public void ShortSoundsEchoWhereAStateSaysSo()
    {
        using var world = new World(new(1, 1));
        Assert.True(Load(world, Write("place", """{"events": {"clap": {"samples": "/38AAAAAAAA=", "rate": 8000}}, "states": {"Reverb": {"Cave": {"Echo": 0}, "Plain": {"Echo": -80}}}}""")));
        var emitter = new SceneObject("Emitter");
        // "Plain" follows "Cave" on purpose: it shows that the echo goes away again with the
        // state.
        foreach (var (state, echoes) in new[] { ("", false), ("Cave", true), ("Plain", false) })
        {
            SoundBanks.SetState("Reverb", state);
            SoundBanks.Post("clap", emitter, null);
            // At 8000 a second the first buffer covers 25 ms and holds the clap itself. The next
            // covers 200 ms, and only an echo can still be heard there.
            var first = new float[200];
            var later = new float[1600];
            // Before the first step the sound's thread does not know it.
            world.Step(0.0001f);
            world.Part<Mixer>().Mix(first, 8000);
            world.Part<Mixer>().Mix(later, 8000);
            Assert.Contains(first, s => s > 0.5f);
            Assert.Equal(echoes, later.Max() > 0.01f);
            world.Step();
        }
    }
}
