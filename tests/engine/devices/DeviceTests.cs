/*
 * Checks what the engine takes from and keeps on the device: fingers, keys, typed text, the entry
 * bar, preferences and opened addresses. Devices, ScreenKeyboard, Preferences and Display are
 * reached through their types, so each test makes a World first and ends it afterwards. Simulated
 * input waits in a queue; each world.Step hands out one frame of it, and the tests compare frame
 * by frame. Messages from world.Logged show what was refused or found damaged.
 */
namespace Engine.Tests;

public class DeviceTests
{
    [Fact]
    public void AQuickTapIsSeenToBeginAndToEnd()
    {
        using var world = new World(new(540, 960));
        var seen = new List<string>();
        // Logged messages go into the same list as the fingers, so any message at all would spoil
        // the comparison below.
        world.Logged += (_, text, _) => seen.Add(text);
        foreach (var f in new Finger[] { new(3, new(1, 1), TouchPhase.Began), new(3, new(5, 1), TouchPhase.Moved), new(3, new(9, 1), TouchPhase.Moved), new(3, new(9, 2), TouchPhase.Ended),
            new(3, new(7, 7), TouchPhase.Began), new(4, new(0, 0), TouchPhase.Ended) })
            Devices.Simulate(f);
        for (int i = 0; i < 6; i++)
        {
            world.Step();
            seen.Add(string.Join("; ", Devices.Fingers.Select(f => $"{f.Phase} {f.Position.X} {f.Position.Y}")));
        }
        // The two moves become one with the later place, but beginning and end each get a frame,
        // and the same finger can begin again only after its end. A finger 4 that ends without
        // having begun does not appear. The last touch stays where it is as Stationary.
        Assert.Equal(["Began 1 1", "Moved 9 1", "Ended 9 2", "Began 7 7", "Stationary 7 7", "Stationary 7 7"], seen);
        Assert.Equal(new(7, 7), Devices.Pointer);
    }

    [Fact]
    public void KeysArePressedOnceAndRepeatForTexts()
    {
        using var world = new World(new(540, 960));
        Devices.Simulate(Key.Backspace, true);
        Devices.Simulate("ab");
        world.Step();
        Assert.True(Devices.KeyPressed(Key.Backspace) && Devices.KeyHeld(Key.Backspace) && Devices.KeyTyped(Key.Backspace));
        Assert.Equal("ab", Devices.Typed);
        // The key is never let go: KeyPressed stays false after its first frame, while KeyTyped
        // comes again and again, 8 to 16 times in 60 frames. Typed text lasts one frame.
        int pressed = 0, typed = 0;
        for (int i = 0; i < 60; i++)
        {
            world.Step();
            pressed += Devices.KeyPressed(Key.Backspace) ? 1 : 0;
            typed += Devices.KeyTyped(Key.Backspace) ? 1 : 0;
        }
        Assert.Equal((0, ""), (pressed, Devices.Typed));
        Assert.InRange(typed, 8, 16);
    }

    /// <summary>Small letters let go of a key.</summary>
    [Theory]
    [InlineData("A a", "+A A", "-A")]
    [InlineData("A a A a", "+A A", "-A", "+A A", "-A")]
    [InlineData("C V v c", "+C +V C V", "-V -C")]
    [InlineData("C V v c V v", "+C +V C V", "-V -C", "+V V", "-V")]
    public void HoweverShortAKeyIsPressedItCountsWithThoseHeldBesideIt(string changes, params string[] frames)
    {
        using var world = new World(new(540, 960));
        Key[] keys = [Key.A, Key.C, Key.V];
        // The parse ignores case, so "a" and "A" name the same key and the case tells whether it
        // goes down.
        foreach (var change in changes.Split(' ')) Devices.Simulate(Enum.Parse<Key>(change, true), char.IsUpper(change[0]));
        // A frame takes changes until one concerns a key that has already changed in it. In "C V v
        // c V v" the first v opens the second frame, c joins it, and the next V opens the third.
        foreach (var frame in frames)
        {
            world.Step();
            // All three keys are asked in each frame, so a change too many shows as well as a
            // missing one. Sorting both sides makes their order not matter.
            Assert.Equal(frame.Split(' ').Order(),
                keys.SelectMany(key => (string[])[Devices.KeyPressed(key) ? $"+{key}" : "", Devices.KeyReleased(key) ? $"-{key}" : "", Devices.KeyHeld(key) ? $"{key}" : ""]).Where(it => it != "").Order());
        }
    }

    [Fact]
    public void EntryBarTakesATextOrLetsItBe()
    {
        using var world = new World(new(540, 960));
        var first = ScreenKeyboard.Open("Al");
        var entry = ScreenKeyboard.Open("Al", multiLine: true);
        // One entry at a time: opening the second takes the focus from the first, and what is
        // typed then goes to the end of the second.
        Assert.Equal((TypingState.LostFocus, TypingState.Visible, true), (first.State, entry.State, ScreenKeyboard.Shown));
        Assert.True(ScreenKeyboard.Area.Height > 40);
        Devices.Simulate("dery");
        world.Step();
        // Shift with Enter adds a line and leaves the entry open. Both are let go before Enter
        // goes down again, which then finishes it.
        Devices.Simulate(Key.LeftShift, true);
        Devices.Simulate(Key.Enter, true);
        world.Step();
        Assert.Equal(("Aldery\n", TypingState.Visible), (entry.Text, entry.State));
        Devices.Simulate(Key.LeftShift, false);
        Devices.Simulate(Key.Enter, false);
        // Takes the line break away again, so the finished text ends with "Aldery".
        Devices.Simulate(Key.Backspace, true);
        world.Step();
        Devices.Simulate(Key.Enter, true);
        world.Step();
        Assert.Equal(("Aldery", TypingState.Done, false), (entry.Text, entry.State, ScreenKeyboard.Shown));
    }

    [Fact]
    public void AnEntryThatWasGivenUpIsNoAnswer()
    {
        using var world = new World(new(540, 960));
        var entry = ScreenKeyboard.Open("A😀");
        Devices.Simulate(Key.Backspace, true);
        world.Step();
        // The emoji is two chars and goes with one Backspace.
        Assert.Equal("A", entry.Text);
        Devices.Simulate(Key.Escape, true);
        world.Step();
        Assert.Equal((TypingState.Cancelled, false), (entry.State, ScreenKeyboard.Shown));
    }

    [Fact]
    public void PreferencesOutliveTheProgramAndDamage()
    {
        string folder = Directory.CreateTempSubdirectory("kaln").FullName, file = Path.Combine(folder, "new", "preferences.json");
        try
        {
            using (new World(new(1, 1)))
            {
                // The folder "new" does not exist yet; keeping preferences there has to create it.
                Preferences.KeepIn(file);
                Preferences.Set("name", "Ald\"ery");
                Preferences.Set("volume", "0.25");
                Preferences.Set("gone", "1");
                // Setting null removes the name, so the next world gets null for it.
                Preferences.Set("gone", null);
            }
            using (new World(new(1, 1)))
            {
                Preferences.KeepIn(file);
                // "name" holds no number, so GetInt falls back to the 7 it was given.
                Assert.Equal(("Ald\"ery", 0.25f, 7, null), (Preferences.Get("name"), Preferences.GetFloat("volume"), Preferences.GetInt("name", 7), Preferences.Get("gone")));
            }
            using (new World(new(1, 1)))
            {
                // Reads the file as a beginning but does not keep to it: deleting everything here
                // leaves the file as it was.
                Preferences.BeginWith(file);
                Assert.Equal("Ald\"ery", Preferences.Get("name"));
                Preferences.DeleteAll();
            }
            Assert.Contains("ery", File.ReadAllText(file));
            File.WriteAllText(file, "{\"name\": ");
            // Ends with the try block and so before the folder is deleted.
            using var world = new World(new(1, 1));
            var errors = new List<string>();
            world.Logged += (kind, text, _) => errors.Add(text);
            // The file breaks off in the middle. Preferences then begin empty, one message names
            // the file, and its content is kept beside it under ".damaged".
            Preferences.KeepIn(file);
            Assert.Null(Preferences.Get("name"));
            Assert.Contains(file, Assert.Single(errors));
            Assert.Equal("{\"name\": ", File.ReadAllText(file + ".damaged"));
        }
        finally { Directory.Delete(folder, true); }
    }

    [Theory]
    [InlineData("https://example.org/a?b=c", 0)]
    [InlineData("file:///etc/passwd", 1)]
    [InlineData("/usr/bin/true", 1)]
    public void OnlyPagesAndLettersAreOpened(string address, int refused)
    {
        using var world = new World(new(1, 1));
        int errors = 0;
        // Counts every message; a refused address must give exactly one, an opened one none.
        world.Logged += (_, _, _) => errors++;
        Display.Open(address);
        Assert.Equal(refused, errors);
    }
}
