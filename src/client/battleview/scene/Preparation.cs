using System.Collections;
using System.Reflection;
using System.Runtime.CompilerServices;
using Art;
using Engine;
using KalnBattle;

namespace KalnClient;

/// <summary>Work that is done while a battle is opened, so that later frames don't have to wait for it.</summary>
internal static class Preparation
{
    private const int FramesBetweenLooks = 256;

    private static readonly Lock _lock = new();
    private static Task? _compiled;
    private static long _memory;
    private static int _untilLook;
    private static bool _isCollected;

    /// <summary>Compiles the rules in the background. Otherwise the computer's first turns would do that, in steps longer than a frame.</summary>
    public static void CompileRules() => Compile(typeof(KalnRunner).Assembly);

    /// <summary>Compiles the code that the player will need next while he looks at the title. Otherwise it would take half of the way into the first battle.</summary>
    public static Task CompileAhead() =>
        Compile(typeof(EngineObject).Assembly, typeof(Preparation).Assembly, typeof(KalnMeta.UserProgression).Assembly, typeof(KalnRunner).Assembly, typeof(KalnCore.IKalnLogger).Assembly);

    private static Task Compile(params Assembly[] assemblies)
    {
        // Without a window frames don't matter, and most of the code would never run.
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
                // Delegates have no code, and generic types have it only for given arguments. The gallery is left out, because players never see it.
                if (type.ContainsGenericParameters || type.IsAssignableTo(typeof(Delegate)) || (type.DeclaringType ?? type).IsAssignableTo(typeof(GalleryPage))) continue;
                foreach (var method in type.GetMethods(own))
                    if (!method.IsAbstract && !method.ContainsGenericParameters && !method.Attributes.HasFlag(MethodAttributes.PinvokeImpl)) RuntimeHelpers.PrepareMethod(method.MethodHandle);
                foreach (var constructor in type.GetConstructors(own & ~BindingFlags.Static)) RuntimeHelpers.PrepareMethod(constructor.MethodHandle);
            }
        }
    }

    /// <summary>Creates the art for all units of the battle, including those that join later.</summary>
    public static void MakeArt(BattleConfiguration battle)
    {
        if (!Camera.CanRender) return;
        foreach (var unit in battle.Units) KalnAssets.Take("", "unit:" + unit.Id, KalnMainView.AssetBundleGroup);
        UnitArt.Prepare(battle.Units.Select(unit => UnitArt.Look(unit.Id)));
        EffectArt.Prepare();
    }

    /// <summary>Has to be called once a frame. It collects the garbage of a long battle in the background, which would stay until its end otherwise.</summary>
    public static void KeepMemorySmall()
    {
        const long growth = 8 << 20;
        if (!Camera.CanRender || --_untilLook > 0) return;
        _untilLook = FramesBetweenLooks;
        // The memory of objects from the last collection is released only now, because the graphics card needed it until then.
        if (_isCollected) Display.FreeMemory(objects: false);
        var now = GC.GetTotalMemory(false);
        _isCollected = now > _memory + growth;
        if (_isCollected) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        // The remaining amount is measured at the next check.
        _memory = _isCollected ? now : Math.Min(_memory, now);
    }

    /// <summary>Collects the garbage of the start, which is far more than a battle makes. It is a part of the first frame, which takes long anyway.</summary>
    public static IEnumerator FreeMemory()
    {
        yield return new WaitFrameEnd();
        KalnAssets.UnloadUnused();
        if (Camera.CanRender) Display.FreeMemory();
        // The units of the previous battle are released only after a while, so the first check always finds garbage.
        (_untilLook, _memory) = (FramesBetweenLooks, 0);
    }
}
