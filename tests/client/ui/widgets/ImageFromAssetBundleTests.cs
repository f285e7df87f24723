/*
 * Checks how widgets load pictures and objects by reference, show them and let them go again. The
 * constructor registers two families of made-up assets whose makers and releasers keep _held up to
 * date, while callbacks write into _told. Two of the tests run a line of words as steps, each word
 * one action on the widget, and then compare what is seen, told and held as one text. The others
 * follow DelayedImage, the components that switch others on awake, and a timeline that controls
 * particles.
 */
using Art;
using Engine;

namespace KalnClient.Tests;

public sealed class ImageFromAssetBundleTests : IDisposable
{
    private readonly World _world = new(new(540, 960));
    private readonly List<string> _told = [], _held = [];

    public ImageFromAssetBundleTests()
    {
        // A guid such as "held:A" reaches the maker as plain "A", which becomes the sprite's name
        // and its entry in _held. The releaser takes out one entry only, so makings and releases
        // have to balance.
        Recipes.Family("held:", name => Keep(name, new Sprite(new Texture(1, 1), new(0, 0, 1, 1), default) { Name = name }), name => _held.Remove(name));
        Recipes.Family("model:", name => Keep(name, new SceneObject(name, typeof(RectTransform))), name => _held.Remove(name));
    }

    public void Dispose() => _world.Dispose();

    /// <summary>
    /// Returns the same object that it was given, so it can wrap the making inside the recipe. A
    /// picture made twice without a release would show up as "holds AA".
    /// </summary>
    private EngineObject Keep(string name, EngineObject made)
    {
        _held.Add(name);
        return made;
    }

    /// <summary>
    /// A capital letter shows a picture, a small one does so in the background. Then comes what is seen, whose arrival was told, and what is in memory.
    /// </summary>
    [Theory]
    [InlineData("A", "A, told A, holds A"), InlineData("A B", "B, told AB, holds B"), InlineData("a", "nothing, told , holds "), InlineData("a 1", "A, told A, holds A")]
    [InlineData("A A 1", "A, told AA, holds A"), InlineData("a a 1", "A, told aA, holds A")]
    // What the widget no longer asks for neither comes nor takes anything away.
    [InlineData("a b 1 1", "B, told B, holds B"), InlineData("a B 1", "B, told B, holds B"), InlineData("a hide 1", "nothing, told , holds "), InlineData("a destroy 1", "nothing, told , holds ")]
    [InlineData("A hide", "nothing, told A, holds "), InlineData("A destroy", "nothing, told A, holds "), InlineData("A off", "A, told A, holds A"), InlineData("leaves A off on", "nothing, told A, holds ")]
    [InlineData("A direct", "given, told A, holds "), InlineData("A direct other", "other, told A, holds "), InlineData("A unknown", "given, told Au, holds ")]
    [InlineData("A given", "given, told A, holds "), InlineData("default", "B, told , holds B"), InlineData("A default", "B, told A, holds B")]
    // Colour and material stay from one picture to the next, and go with the last.
    [InlineData("A red B", "red grey B, told AB, holds B"), InlineData("a red b 1", "red grey B, told B, holds B"), InlineData("A red black hide", "nothing, told A, holds ")]
    [InlineData("place a", "given, told , holds "), InlineData("place a 1", "A, told A, holds A"), InlineData("place A hide", "given, told A, holds ")]
    // Only what somebody has waited for fades in.
    [InlineData("fades A", "A, told A, holds A"), InlineData("fades a 20", "A, told A, holds A"), InlineData("fades a 40", "faint A, told A, holds A"), InlineData("fades a 40 500", "A, told A, holds A")]
    // An object that nobody ever sees holds nothing either, once it is gone.
    [InlineData("off A", "A, told A, holds A"), InlineData("off A destroy", "nothing, told A, holds ")]
    [InlineData("fades a 40 B", "B, told AB, holds B"), InlineData("fades a 40 red hide", "nothing, told A, holds ")]
    public void PicturesComeAndAreLetGo(string steps, string expected)
    {
        var image = new SceneObject("Picture").Add<Image>();
        // With its own fade on enabling, the image could be faint in cases that never ask for a
        // fade, and "faint" would no longer tell anything about ShowStyle.
        image.SceneObject.Add<FadeImage>().FadeOnEnable = false;
        var it = image.SceneObject.Add<ImageFromAssetBundle>();
        var given = new Sprite(new Texture(1, 1), new(0, 0, 1, 1), default) { Name = "given" };
        // Read when a letter is reached, so "place" only works in front of the letters that it is
        // meant for.
        var hasPlace = false;
        foreach (var step in steps.Split(' '))
            switch (step)
            {
                case "hide": it.Hide(); break;
                // Only the component goes. The object and its Image stay, so they can still be
                // read at the end.
                case "destroy": EngineObject.DestroyNow(it); break;
                case "off" or "on": it.SceneObject.SetActive(step == "on"); break;
                case "leaves": it.UnloadWhenDisabled = true; break;
                case "fades": it.ShowStyle = ImageFromAssetBundle.ShowStyleType.InstantIfLoadedQuicklyElseFade; break;
                // The image is switched on together with the handling, so that the placeholder can
                // be seen while loading: "place a" ends with "given" on screen and nothing told.
                case "place": (it.Get<DelayedImage>()!.Handling, image.Enabled, hasPlace) = (DelayedImage.UnloadedHandling.ShowPlaceholderImage, true, true); break;
                case "red": (it.Color, it.Material) = (new(1, 0, 0), Materials.Grey); break;
                case "black": (it.Color, it.Material) = (Color.Black, Materials.Sheen); break;
                case "given": it.ShowSprite(given); break;
                case "default":
                    // Letters are made in capitals, so this is the same asset as a step "B" would
                    // load. It comes at once and, having no callback, adds nothing to what was
                    // told.
                    it.DefaultSprite = new() { guid = "held:B" };
                    it.ShowDefault();
                    break;
                // A reference that already carries its asset needs no loading, so nothing new is
                // held, and the A shown before is let go.
                case "direct": it.Show(new() { asset = given }); break;
                case "other": it.Show(new() { asset = new Sprite(given.Texture, given.Area, default) { Name = "other" } }); break;
                // No recipe answers to this guid, so the sprite passed along is shown and the
                // callback still comes: "A unknown" ends as "given, told Au" with A released.
                case "unknown": it.ShowIfPossible(new() { guid = "nobody makes it" }, given, onSpriteIsShown: () => _told.Add("u")); break;
                // The number is a single step in milliseconds, so "1" is just enough for something
                // to arrive. With "fades", a picture that comes after 20 counts as quick and is
                // fully there, while after 40 it is still faint; 500 more complete the fade.
                case [>= '0' and <= '9', ..]: _world.Step(int.Parse(step) / 1000f); break;
                default:
                    // Upper and lower case ask for the same asset and differ only in the way of
                    // loading. A small letter stays small in _told if its callback comes while
                    // there is no sprite yet: "a a 1" gives "aA", the first caller being told
                    // before the picture is there and the second with it.
                    it.Show(new() { guid = "held:" + step.ToUpperInvariant() }, hasPlace ? given : null, "test", char.IsLower(step[0]) ? ImageFromAssetBundle.LoadStyleType.Async : null,
                        () => _told.Add(image.Sprite == null ? step : step.ToUpperInvariant()));
                    break;
            }
        // Assets that nobody uses are cleared before _held is read, so that it lists what the
        // widget still keeps.
        KalnAssets.UnloadUnused();
        // Plain white with no material gives no words at all. Black has equal red and green and
        // adds none either, but the material that comes with it would be written as "other", which
        // is how "A red black hide" shows that nothing stays behind.
        var look = (image.Color.A < 1 ? "faint " : "") + (image.Color.R > image.Color.G ? "red " : "") + (image.Material == Materials.Grey ? "grey " : image.Material != null ? "other " : "");
        // An image that is switched off counts as "nothing" even if a sprite is still set on it.
        Assert.Equal(expected, $"{look}{(image.Enabled ? image.Sprite?.Name : null) ?? "nothing"}, told {string.Concat(_told)}, holds {string.Concat(_held)}");
    }

    [Fact]
    public void WhatBelongsToAPictureComesWithIt()
    {
        var place = new SceneObject("Picture");
        // The object is off while the fields are filled in, so DelayedImage already knows its
        // image and frame when it wakes and can hide both.
        place.SetActive(false);
        var (image, frame, it) = (place.Add<Image>(), new SceneObject("Frame"), place.Add<DelayedImage>());
        (it.Image, it.AdditionalObjects) = (image, [new() { ObjectsToActive = [frame], EventsToActivate = () => _told.Add("comes") }]);
        place.SetActive(true);
        Assert.Equal((false, false), (image.Enabled, frame.ActiveSelf));
        it.Show(Sprite.White, fadeIn: true);
        // Even with a fade, image and frame are on at once, without a step of the world.
        Assert.Equal((true, true), (image.Enabled, frame.ActiveSelf));
        it.Clear();
        Assert.Equal((false, false), (image.Enabled, frame.ActiveSelf));
        (it.Handling, it.GameObjectToDisable) = (DelayedImage.UnloadedHandling.DisableGameObject, frame);
        it.Show(Sprite.White, fadeIn: false);
        // Two pictures were shown by now, yet _told holds a single "comes".
        Assert.Equal((true, "comes"), (frame.ActiveSelf, string.Concat(_told)));
        it.Clear();
        Assert.False(frame.ActiveSelf);
    }

    [Fact]
    public void WhatATimelineOrAnObjectSwitchesIsOnOnlyThen()
    {
        var (lamp, other) = (new SceneObject("Lamp").Add<Image>(), new SceneObject("Other").Add<Image>());
        lamp.Enabled = false;
        var place = new SceneObject("Switches");
        // Components on an object that is off do not wake, which leaves time to fill both lists.
        // Switching it on is what carries them out.
        place.SetActive(false);
        (place.Add<EnableComponent>().ToEnableOnAwake, place.Add<DisableComponent>().ToDisableOnAwake) = ([lamp], [other]);
        Assert.Equal((false, true), (lamp.Enabled, other.Enabled));
        place.SetActive(true);
        Assert.Equal((true, false), (lamp.Enabled, other.Enabled));

        var particles = new SceneObject("Particles").Add<ParticleSystem>();
        var player = new SceneObject("Player").Add<TimelinePlayer>();
        // The two times are the beginning and the end of the clip, as 0.6 already lies outside it
        // below.
        ParticleSystemControlTrack track = new() { Clips = { new(0.2, 0.5, RandomSeed: 7) } };
        player.Timeline = new() { Duration = 1, Tracks = { track } };
        player.SetBinding(track, particles);
        foreach (var (time, isOn) in ((double, bool)[])[(0.1, false), (0.4, true), (0.6, false)])
        {
            player.Time = time;
            player.Evaluate();
            // During the clip its own seed applies, so the automatic one has to be off; afterwards
            // it must be given back.
            Assert.Equal((isOn, !isOn), (particles.SceneObject.ActiveSelf, particles.AutoSeed));
            Assert.Equal(isOn, particles.Count > 0 && particles.Seed == 7);
            // Particles left from one time are cleared, so that those counted at the next come
            // from Evaluate.
            if (!isOn) particles.Simulate(0, children: true, restart: true);
        }
        player.Time = 0;
        player.Play();
        var seen = "";
        for (var i = 0; i < 9; i++)
        {
            _world.Step(0.1f);
            seen += particles.SceneObject.ActiveSelf ? "x" : "-";
        }
        // The clip lasts 0.3 seconds, which is three steps of 0.1. The pattern leaves open which
        // step is the first, but there must be some without particles on either side.
        Assert.Matches("^-+x{3}-+$", seen);
    }

    /// <summary>A capital letter shows an object, a small one does so in the background, a word with a dot names package and asset. Each new copy is told as a plus.</summary>
    [Theory]
    [InlineData("A", "A, told +A, holds A"), InlineData("a", ", told , holds "), InlineData("a 1", "A, told +A, holds A"), InlineData("A A", "A, told +AA, holds A"), InlineData("a a 1", "A, told +A, holds A")]
    [InlineData("A B", "B, told +A+B, holds B"), InlineData("a b 1 1", "B, told +B, holds B"), InlineData("a B 1", "B, told +B, holds B"), InlineData("A hide", ", told +A, holds "), InlineData("a hide 1", ", told , holds ")]
    [InlineData("A destroy", ", told +A, holds "), InlineData("leaves A off", ", told +A, holds "), InlineData("A off", "A, told +A, holds A"), InlineData("own A hide", ", told +A, holds A")]
    [InlineData("p.A p.A", "A, told +AA, holds A"), InlineData("p.A p.B", "B, told +A+B, holds B"), InlineData("p.A A", "A, told +A+A, holds A"), InlineData("A unknown", ", told +A, holds ")]
    [InlineData("possible 1", "A, told +, holds A"), InlineData("possible 1 off", ", told +, holds "), InlineData("impossible 1", ", told , holds ")]
    public void ObjectsComeAndAreLetGo(string steps, string expected)
    {
        var it = new SceneObject("Place").Add<GameObjectFromAssetBundle>();
        // The copies go under an object of their own, so they can still be counted after "destroy"
        // has removed the place.
        it.Container = new SceneObject("Container").Transform;
        // The plus comes before the name given by the callback. "A A" tells "+AA", as the second
        // request finds the copy still there, whereas "p.A A" tells "+A+A": package and asset
        // count as another reference than a guid.
        it.OnRectTransformWasLoaded = _ => _told.Add("+");
        foreach (var step in steps.Split(' '))
            switch (step)
            {
                case "hide": it.Unload(); break;
                case "destroy": EngineObject.DestroyNow(it.SceneObject); break;
                case "off": it.SceneObject.SetActive(false); break;
                case "leaves": it.UnloadWhenDisabled = true; break;
                // From here on hiding removes the copy but keeps the asset, as "own A hide" shows
                // with nothing seen and A held.
                case "own": it.PreventGroupFromUnloading(); break;
                // A reference that cannot be loaded still replaces the last one, so A disappears
                // and is released.
                case "unknown": it.Show(new AssetReference<SceneObject> { guid = "nobody makes it" }, "test", isSync: true); break;
                case "possible" or "impossible":
                    // The place is off until the loader has all its fields, because it is
                    // switching on that starts the loading.
                    it.SceneObject.SetActive(false);
                    var loader = it.SceneObject.Add<LoadGameObjectFromAssetBundleIfPossible>();
                    (loader.GameObjectFromAssetBundle, loader.AssetBundleReference, loader.GuiIdForAssetBundleGroup) = (it, new() { guid = step == "possible" ? "model:A" : "nobody makes it" }, GuiId.Shop);
                    loader.LoadOnEnable = loader.UnloadOnDisable = true;
                    it.SceneObject.SetActive(true);
                    break;
                // An ordinary step of the world, not a number of milliseconds as in the test of
                // pictures.
                case "1": _world.Step(); break;
                case ['p', '.', ..]: it.Show("package", "model:" + step[2..], "test", shown => _told.Add(shown.Name), isSync: true); break;
                default: it.Show(new AssetReference<SceneObject> { guid = "model:" + step.ToUpperInvariant() }, "test", shown => _told.Add(shown.Name), isSync: char.IsUpper(step[0])); break;
            }
        KalnAssets.UnloadUnused();
        // Distinct counts a name once however often it was made, so this text does not show
        // whether an asset was loaded twice.
        Assert.Equal(expected, $"{string.Concat(it.Container.Select(place => ((Transform)place).SceneObject.Name))}, told {string.Concat(_told)}, holds {string.Concat(_held.Distinct())}");
    }
}
