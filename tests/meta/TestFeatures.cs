using System.Reflection;
using KalnCore;

namespace KalnMeta.Tests;

/// <summary>A player whose features answer that there is nothing, but for those that a test puts in.</summary>
internal class TestFeatures : Placeholder
{
    private object[] _own = [];

    public static IPlayerFeatures With(params object[] own)
    {
        IPlayerFeatures player = Create<IPlayerFeatures, TestFeatures>();
        ((TestFeatures)(object)player)._own = own;
        return player;
    }

    protected override object? Invoke(MethodInfo? method, object?[]? arguments) =>
        Array.Find(_own, method!.ReturnType.IsInstanceOfType) ?? base.Invoke(method, arguments);
}
