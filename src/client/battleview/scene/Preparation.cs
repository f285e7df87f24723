using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>What is done while a battle opens, so that no later frame has to wait for it.</summary>
internal static class Preparation
{
    private const int FramesBetweenLooks = 256;

    private static readonly Lock _lock = new();
    private static Task? _compiled;
    private static long _memory;
    private static int _untilLook;
    private static bool _isCollected;

    /// <summary>Compiles the rules beside everything else. Otherwise the computer's first turns do that, in steps longer than a frame.</summary>
    public static void CompileRules() => Compile(typeof(KalnRunner).Assembly);

    /// <summary>Compiles what the player will need next while they look at the title. Otherwise half of the way into the first battle goes into that.</summary>
    public static Task CompileAhead() =>
        Compile(typeof(EngineObject).Assembly, typeof(Preparation).Assembly, typeof(KalnMeta.UserProgression).Assembly, typeof(KalnRunner).Assembly, typeof(KalnCore.IKalnLogger).Assembly);

    private static Task Compile(params Assembly[] assemblies)
    {
        // Without a window nobody waits for frames, and most of it would never run.
        if (!Camera.CanRender) return Task.CompletedTask;
        lock (_lock)
        {
            if (_compiled != null) return _compiled;
            var done = new TaskCompletionSource();
            _compiled = done.Task;
            new Thread(() => { Array.ForEach(assemblies, CompileAll); done.SetResult(); }) { IsBackground = true, Name = "Compile ahead", Priority = ThreadPriority.BelowNormal }.Start();
            return _compiled;
        }

        static void CompileAll(Assembly assembly)
        {
            const BindingFlags own = BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static | BindingFlags.DeclaredOnly;
            foreach (var type in assembly.GetTypes())
            {
                // The runtime has no code for delegates, and for generic types only with their arguments. Players never see the gallery.
                if (type.ContainsGenericParameters || type.IsAssignableTo(typeof(Delegate)) || (type.DeclaringType ?? type).IsAssignableTo(typeof(GalleryPage))) continue;
                foreach (var method in type.GetMethods(own))
                    if (!method.IsAbstract && !method.ContainsGenericParameters && !method.Attributes.HasFlag(MethodAttributes.PinvokeImpl)) RuntimeHelpers.PrepareMethod(method.MethodHandle);
                foreach (var constructor in type.GetConstructors(own & ~BindingFlags.Static)) RuntimeHelpers.PrepareMethod(constructor.MethodHandle);
            }
        }
    }

    /// <summary>Also for units that only join later.</summary>
    public static void MakeArt(BattleConfiguration battle)
    {
        if (!Camera.CanRender) return;
        foreach (var unit in battle.Units) KalnAssets.Take("", "unit:" + unit.Id, KalnMainView.AssetBundleGroup);
        UnitArt.Prepare(battle.Units.Select(unit => UnitArt.Look(unit.Id)));
        EffectArt.Prepare();
    }

    /// <summary>Once a frame. A long battle leaves much behind that the collector would keep until its end; it goes beside the game.</summary>
    public static void KeepMemorySmall()
    {
        const long growth = 8 << 20;
        if (!Camera.CanRender || --_untilLook > 0) return;
        _untilLook = FramesBetweenLooks;
        // By now the graphics card has freed what belonged to the objects that went last time.
        if (_isCollected) Display.FreeMemory(objects: false);
        var now = GC.GetTotalMemory(false);
        _isCollected = now > _memory + growth;
        if (_isCollected) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        // How much stays is known when the next look is due.
        _memory = _isCollected ? now : Math.Min(_memory, now);
    }

    /// <summary>Opening leaves far more garbage than a battle makes, which would stay until its end. Part of the first frame, which is long anyway.</summary>
    public static IEnumerator FreeMemory()
    {
        yield return new WaitFrameEnd();
        KalnAssets.UnloadUnused();
        if (Camera.CanRender) Display.FreeMemory();
        // The units of the battle before are only forgotten after a while, so the first look always finds something.
        (_untilLook, _memory) = (FramesBetweenLooks, 0);
    }
}
