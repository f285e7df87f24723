using System.Runtime.CompilerServices;

namespace Engine;

/// <summary>The error of members that are declared but not built yet.</summary>
static class Missing
{
    internal static NotSupportedException Member([CallerMemberName] string name = "") => new(name);
}
