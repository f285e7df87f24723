/*
 * Checks the art and sound that the game makes in code: portraits, unit models, tiles, effects,
 * props and sound clips. Tests with pictures or models open a World of their own, ask for a thing
 * by look or name, and step the world by hand so that animation and lifetimes run without real
 * time. Several compare references, not contents, because they ask whether a cache gave back the
 * same object or made a new one. The sound tests need no world; they read the samples directly and
 * compare the written banks with those in the content folder.
 */
using Art;
using Engine;
using Engine.Views;
using KalnBattle;

namespace KalnClient.Tests;

public class ArtTests
{
    /// <summary>
    /// Builds the least that UnitLooks.Describe is given here: id, faction, one weapon with a
    /// single hit, and the traits in the order of the arguments.
    /// </summary>
    private static UnitConfiguration Unit(string id, string faction, params UnitTrait[] traits) =>
        new() { Id = id, Faction = faction, Traits = [.. traits], Weapons = [new() { DamageProfileType = DamageProfileType.Power, Hits = 1 }] };

    [Fact]
    public void PortraitsThatNobodyShowsAnyMoreGoWhenManyOthersHaveCome()
    {
        using var world = new World(new(540, 960));
        var shown = Picture(0);
        // Only weak references to the 40 textures are kept, and the sprites stay inside the
        // lambda, so nothing in this test holds them. The first sprite is held by a local and must
        // survive.
        var seen = Enumerable.Range(1, 40).Select(i => new WeakReference(Picture(i).Texture)).ToArray();
        world.Step(0.1f);
        GC.Collect();
        Assert.Same(shown, Picture(0));
        // The picture asked for first is gone while the last is still there, so recent ones stay
        // although nobody shows them. Where the border lies between them is left open.
        Assert.False(seen[0].IsAlive);
        Assert.True(seen[^1].IsAlive);

        static Sprite Picture(int number) => PortraitArt.Get(new($"unit{number}", Faction.Get("Vuo"), Plan.Fighter, Weapon.Blade, Element.Steel), 512, clear: true);
    }

    /// <summary>Otherwise the heroes' page would have to draw them all again after a page of players.</summary>
    [Fact]
    public void APortraitThatOnePageLetsGoIsThereForTheNext()
    {
        using var world = new World(new(540, 960));
        // The families must be defined before a name such as "portrait:anybody" is looked up.
        ArtFamilies.Define();
        var face = KalnAssets.LoadAsset<Sprite>("", "portrait:anybody", "page");
        KalnAssets.UnloadAssetBundleGroup("page");
        KalnAssets.UnloadUnused();
        // Asks by another way than the loading above, by unit id and size, and must still get the
        // same sprite after its group was unloaded and the unused were cleared.
        Assert.Same(face, UnitArt.Portrait("anybody", 256));
    }

    [Fact]
    public void OfTheHeroesWhoHaveLeftTheirStageOnlyTheLastStayReady()
    {
        using var world = new World(new(540, 960));
        var shape = ComeAndGo("guest0");
        Assert.Same(shape, ComeAndGo("guest0"));
        for (var i = 1; i <= 12; i++) ComeAndGo($"guest{i}");
        // Coming back at once found the same mesh, but after twelve other guests a new one is
        // made, so fewer than thirteen stay ready.
        Assert.NotSame(shape, ComeAndGo("guest0"));

        // Fetches the model, notes its mesh and forgets the model again, as a page does when its
        // hero leaves. Inactive children are searched too, and the mesh is returned only to
        // compare references.
        static Mesh ComeAndGo(string unitId)
        {
            var guid = PageStage.ModelOf(unitId).guid;
            var mesh = Recipes.Get<SceneObject>("", guid)!.GetInChildren<SkinnedMeshRenderer>(inactive: true)[0].Mesh!;
            Recipes.Forget("", guid);
            return mesh;
        }
    }

    /// <summary>
    /// Each row gives two traits, and the pair decides: Flying ends as Platform beside MachineOfWar
    /// but as Hover beside Mechanical, and Mechanical ends as Walker beside BigTarget.
    /// </summary>
    [Theory]
    [InlineData(Plan.Platform, UnitTrait.MachineOfWar, UnitTrait.Flying)]
    [InlineData(Plan.Walker, UnitTrait.Mechanical, UnitTrait.BigTarget)]
    [InlineData(Plan.Hover, UnitTrait.Mechanical, UnitTrait.Flying)]
    [InlineData(Plan.Rider, UnitTrait.Mounted, UnitTrait.Hulking)]
    [InlineData(Plan.Pack, UnitTrait.Swarm, UnitTrait.Terrifying)]
    [InlineData(Plan.Brute, UnitTrait.Boss, UnitTrait.Ranged)]
    public void TheFirstTraitThatShowsDecidesOverTheSilhouette(Plan plan, params UnitTrait[] traits) =>
        Assert.Equal(plan, UnitLooks.Describe(Unit("x", "Vuo", traits)).Plan);

    [Fact]
    public void EverySilhouetteHasThePartsThatTheBattleAsksForAndMoves()
    {
        using var world = new World(new(540, 960));
        foreach (var plan in Enum.GetValues<Plan>())
        {
            // A pack is drawn with three members and needs one skin for each; the other plans have
            // one.
            var look = new UnitLook($"{plan}", Faction.Get("Grukks"), plan, Weapon.Rifle, Element.Fire, Members: plan == Plan.Pack ? 3 : 1);
            var unit = UnitArt.Model(look);
            var ground = unit.Transform.Find("Base")!;
            Assert.EndsWith("Root_M", ground.Child(0).SceneObject.Name);
            // These parts are found by their names, so renaming a bone in the model breaks whoever
            // looks for it.
            foreach (var name in new[] { "Chest_M", "Chest", "Head", "WeaponTip" }) Assert.Contains(ground.SceneObject.GetInChildren<Transform>(), t => t.SceneObject.Name == name);
            Assert.NotNull(unit.Transform.Find("Blob_Shadow"));
            var skins = unit.GetInChildren<SkinnedMeshRenderer>();
            Assert.Equal(look.Members, skins.Length);
            Assert.InRange(skins[0].Mesh!.Vertices.Length, 24, 6000);
            // Each vertex names its bone by index, so an index outside the skin's own list would
            // point at nothing.
            Assert.All(skins[0].Mesh!.Bones!, b => Assert.InRange(b, 0, skins[0].Bones.Length - 1));

            // A copy moves its own bones.
            var copy = EngineObject.Clone(unit);
            var animator = copy.Get<Animator>()!;
            // The number is set before the trigger, because Attack chooses its state by it: 1
            // leads to Ability_1.
            animator.Set("AbilityID", 1);
            animator.Trigger("Attack");
            for (var i = 0; i < 25; i++) world.Step();
            Assert.Equal(Animator.Hash("Ability_1"), animator.Current.Hash);
            // If the clone still used the bones of its model, both texts would be equal.
            Assert.NotEqual(Bones(unit), Bones(copy));
            EngineObject.DestroyNow(unit);
            EngineObject.DestroyNow(copy);
        }
        static string Bones(SceneObject o) => string.Join(' ', o.Get<UnitRig>()!.Bones.Select(b => b.LocalRotation.ToString()));
    }

    [Fact]
    public void WhoeverChangesSidesIsMirroredAndBackAgain()
    {
        using var world = new World(new(540, 960));
        var hero = UnitArt.Model(new UnitLook("a", Faction.Get("Vuo"), Plan.Fighter, Weapon.Blade, Element.Steel));
        var rival = EngineObject.Clone(hero);
        // Both values are taken before the rival is changed, so they can show that mirroring a
        // clone leaves its model alone.
        var (own, outside) = (Tip(hero), Outside(hero));
        UnitArt.FightFor(rival, isFriend: false);
        for (var i = 0; i < 3; i++) world.Step();
        Assert.Equal((own, outside), (Tip(hero), Outside(hero)));
        // The weapon's tip moves to the other side of zero, while as many triangles as before face
        // outward. Mirroring alone would turn each triangle's winding round, so the order of
        // corners has to be turned with it.
        Assert.Equal((-MathF.Sign(own), outside), (MathF.Sign(Tip(rival)), Outside(rival)));
        UnitArt.FightFor(rival, isFriend: true);
        Assert.Equal(own, Tip(rival));

        static float Tip(SceneObject unit) => unit.GetInChildren<Transform>().Single(part => part.SceneObject.Name == "WeaponTip").LocalPosition.X;

        // How many triangles are seen from the side to which their normals point: all others would be holes.
        static int Outside(SceneObject unit)
        {
            // The cross product of two edges gives the side a triangle faces. Corners (0,0,0),
            // (1,0,0), (0,1,0) give (0,0,1), which agrees with a normal along +Z and counts; with
            // X mirrored the result is (0,0,-1) and does not.
            var mesh = unit.GetInChildren<SkinnedMeshRenderer>()[0].Mesh!;
            return mesh.Triangles.Chunk(3).Count(t => Vector3.Dot(Vector3.Cross(mesh.Vertices[t[1]] - mesh.Vertices[t[0]], mesh.Vertices[t[2]] - mesh.Vertices[t[0]]), mesh.Normals[t[0]]) > 0);
        }
    }

    /// <summary>
    /// Collects the events of the running clips. Nothing here calls Generic_Event directly, so its
    /// name and its string parameter are what the sender relies on.
    /// </summary>
    private sealed class Ear : Behaviour
    {
        public readonly List<string> Heard = [];
        public void Generic_Event(string name) => Heard.Add(name);
    }

    [Fact]
    public void UnitsActThroughTheStatesAndEventsThatTheirViewsWaitFor()
    {
        using var world = new World(new(540, 960));
        var unit = UnitArt.Model(new UnitLook("a", Faction.Get("Vuo"), Plan.Fighter, Weapon.Blade, Element.Steel));
        var (animator, ear) = (unit.Get<Animator>()!, unit.Add<Ear>());
        string State() => animator.Graph!.States.Single(s => Animator.Hash(s.Name) == animator.Current.Hash).Name;
        // Counts each step as 1/60 of a second, so 0.3 means about 18 steps.
        void Wait(float seconds) { for (var t = 0f; t < seconds; t += 1 / 60f) world.Step(); }

        animator.Set("Move", true); Wait(0.3f);
        Assert.Equal("Move", State());
        animator.Set("Move", false); Wait(0.3f);
        Assert.Equal("Idle", State());

        animator.Set("AbilityID", 1); animator.Trigger("Attack"); Wait(0.3f);
        Assert.Equal("Ability_1", State());
        Wait(1.6f);
        // By now 1.9 seconds have passed since the trigger: the attack has fired three times,
        // finished once and gone back to Idle by itself.
        Assert.Equal(("Idle", 3, 1), (State(), ear.Heard.Count(e => e == "fire"), ear.Heard.Count(e => e == "Finish")));
        Assert.True(ear.Heard.IndexOf("StartSpawning") < ear.Heard.IndexOf("fire") && ear.Heard.LastIndexOf("fire") < ear.Heard.IndexOf("Finish"));

        // A held pose lasts as long as its flag; a hit comes back to it.
        animator.Set("OverwatchPosition", true); Wait(0.5f);
        Assert.Equal("Guard", State());
        animator.Trigger("Hit"); Wait(0.2f);
        Assert.Equal("Hit", State());
        Wait(1.2f);
        Assert.Equal("Guard", State());
        animator.Set("OverwatchPosition", false); Wait(0.5f);
        Assert.Equal("Idle", State());

        animator.Trigger("Death"); Wait(1.5f);
        // The clip has run to its end, yet the state stays Death; only Revive leads out of it,
        // through Death_Reverse to Idle.
        Assert.Equal(("Death", true), (State(), animator.Current.NormalizedTime >= 1));
        animator.Trigger("Revive"); Wait(0.5f);
        Assert.Equal("Death_Reverse", State());
        Wait(1.2f);
        Assert.Equal("Idle", State());

        // Holds in both directions: the states listed here must use a clip with idle in its name,
        // and the others must not. A new state that holds a pose has to be added to the list.
        foreach (var state in animator.Graph!.States) Assert.Equal(state.Name.Contains("Idle") || state.Name is "spawn_loop" or "Summon_Loop" or "Guard" or "Aiming" or "Ability_1_Aim", state.Clip.Name.Contains("idle"));
    }

    [Fact]
    public void ThereIsATileForEveryName()
    {
        using var world = new World(new(540, 960));
        // The number is how many parts the tile has. A name that nobody knows still gets a tile,
        // with one part.
        foreach (var (id, parts) in new[] { ("Grass", 1), ("Shrub", 2), ("Swamp", 2), ("Trench", 2), ("Chasm", 1), ("NoSuchTile", 1) })
        {
            var tile = TileArt.Get("Arctic", id, 1, 2);
            Assert.Equal(parts, tile.Transform.ChildCount);
            // The biome is found whatever its case, and asking twice gives the same mesh, not a
            // copy.
            Assert.Same(tile.GetInChildren<MeshFilter>()[0].SharedMesh, TileArt.Get("arctic", id, 1, 2).GetInChildren<MeshFilter>()[0].SharedMesh);
            var box = tile.GetInChildren<MeshRenderer>()[0].Bounds;
            Assert.InRange(box.Size.X, 3.8f, 4);
        }
    }

    [Fact]
    public void EveryEffectShowsSomethingAndEndsByItself()
    {
        using var world = new World(new(540, 960));
        List<string> errors = [];
        // Errors inside the world arrive as log entries, so they are gathered here and checked at
        // the end.
        world.Logged += (kind, text, _) => { if (kind is LogKind.Error or LogKind.Exception) errors.Add(text); };
        var effects = (from kind in EffectArt.Kinds from element in Enum.GetValues<Element>() select (kind, EffectArt.Get(kind, element, 1, 0.4f))).ToArray();
        // Trails are seen only behind something that flies.
        HashSet<string> seen = [.. effects.Where(e => e.Item2.GetInChildren<TrailRenderer>().Any() || e.Item2.GetInChildren<EffectTracer>().Any()).Select(e => e.kind)];
        // 90 steps of 1/30 make 3 seconds, in which each effect must have ended. A destroyed
        // object equals null, which is why effects are tested for it before their particles are
        // counted. One element with particles is enough for its kind to count as seen.
        for (var i = 0; i < 90; i++)
        {
            world.Step(1 / 30f);
            foreach (var (kind, effect) in effects)
                if (effect != null && effect.GetInChildren<ParticleSystem>().Any(p => p.Count > 0)) seen.Add(kind);
        }
        Assert.Empty(EffectArt.Kinds.Except(seen));
        Assert.Empty(effects.Where(e => e.Item2 != null).Select(e => e.kind).Distinct());
        Assert.Empty(errors);
    }

    [Fact]
    public void EveryThingThatAbilitiesStrikeWithMovesAndIsGone()
    {
        using var world = new World(new(540, 960));
        // Makes each prop with each gesture except Fly and Stay, which are left out of the check
        // that things vanish by themselves.
        var things = (from name in PropArt.Names from gesture in Enum.GetValues<Gesture>() where gesture is not (Gesture.Fly or Gesture.Stay) select PropArt.Get(name, Element.Fire, gesture)).ToArray();
        world.Step(0.1f);
        Assert.All(things, thing => Assert.All(thing.GetInChildren<MeshRenderer>(), part => Assert.True(part.Bounds.Size.Length() is > 0.5f and < 20, thing.Name)));
        // With the step above this makes 1.1 seconds, after which each thing must be destroyed.
        for (var i = 0; i < 10; i++) world.Step(0.1f);
        Assert.All(things, thing => Assert.True(thing == null));
        Assert.Equal(("claw", "rocket", ""), (Looks.Of("CrushingClaws").Thing, Looks.Of("BasiliskBarrage").Thing, Looks.Of("Unbroken").Thing));
    }

    [Fact]
    public void EverySoundCanBeHeardAndNeitherClicksNorBreaks()
    {
        List<string> faults = [];
        // Clips are made on several threads at once, so the list of faults is locked. Faults are
        // gathered, not thrown, so one run names each bad sound.
        Parallel.ForEach(SoundList.Banks.SelectMany(b => b.Events), name =>
        {
            var clip = SoundArt.Get(name);
            var samples = clip.Read();
            var (peak, sum) = (samples.Max(MathF.Abs), samples.Sum(s => s * s));
            var loud = MathF.Sqrt(sum / samples.Length);
            void Fault(string what) { lock (faults) faults.Add($"{name} {what}"); }
            // One sample that is NaN or infinite spoils the sum, so a single test covers them all;
            // the comparison of the peak alone would let NaN pass.
            if (!float.IsFinite(sum) || peak is < 0.15f or > 1) Fault($"peaks at {peak}");
            if (loud < 0.012f) Fault($"is too soft: {loud}");
            // Samples divided by seconds give the rate that Loudness needs: 22050 samples in half
            // a second are 44100.
            if (Synth.Loudness(samples, (int)MathF.Round(samples.Length / clip.Length)) > 0.25f) Fault("drowns the music");
            // A loop goes on where it ends; all else ends in silence.
            var seam = SoundArt.IsLoop(name) && !name.Contains("Loop") ? MathF.Abs(samples[0] - samples[^1]) : MathF.Abs(samples[^1]);
            // For a loop this is the jump from the last sample to the first, so ends at 0.30 and
            // 0.25 give 0.05 and pass. Sounds with Loop in their name are judged like the rest, by
            // how near to zero they end.
            if (seam > 0.12f) Fault($"clicks: {seam}");
        });
        Assert.Empty(faults);
        Assert.Equal(("coin", "shot", "explosion", "fire"),
            (SoundArt.FamilyOf("goldReward").Name, SoundArt.FamilyOf("ability_shot").Name, SoundArt.FamilyOf("guildBossBombExplode").Name, SoundArt.FamilyOf("FlameImpact").Name));
    }

    [Fact]
    public void TheSoundBanksInTheContentAreThoseOfTheList()
    {
        var folder = Directory.CreateTempSubdirectory("kaln-sounds").FullName;
        try
        {
            SoundList.Write(folder);
            // Climbs from the folder of the build until one holds content/audio. Above the root
            // GetDirectoryName gives null and Path.Combine throws, so the search cannot run for
            // ever.
            var root = AppContext.BaseDirectory;
            while (!Directory.Exists(Path.Combine(root, "content", "audio"))) root = Path.GetDirectoryName(root)!;
            var kept = Path.Combine(root, "content", "audio");
            foreach (var file in Directory.GetFiles(folder)) Assert.True(File.ReadAllText(file) == File.ReadAllText(Path.Combine(kept, Path.GetFileName(file))), $"{Path.GetFileName(file)} is old: run ./play sounds");
        }
        finally { Directory.Delete(folder, true); }
    }

    /// <summary>Units that a battle could have brought are prepared, too; nobody asks for them by name.</summary>
    [Fact]
    public void AModelThatWasOnlyPreparedIsForgottenWithItsName()
    {
        using World world = new(new(540, 960));
        ArtFamilies.Define();
        var look = UnitArt.Look("nobodyCalled");
        var shape = UnitArt.Shape(look, UnitArt.Board);
        // Forgetting another name must leave the prepared shape alone; only the name made of
        // "unit:" and the look's own id lets it go, though no model was ever loaded under it here.
        Recipes.Forget("", "unit:somebodyElse");
        Assert.Same(shape, UnitArt.Shape(look, UnitArt.Board));
        Recipes.Forget("", "unit:nobodyCalled");
        Assert.NotSame(shape, UnitArt.Shape(look, UnitArt.Board));
    }
}
