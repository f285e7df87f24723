/*
 * Checks the order in which a FeatureHost makes its features and calls them. A feature is made
 * when its property is first read, so one that reads another brings that one about first. MakeAll
 * makes them, then Tell runs one callback across them in that order.
 */
namespace KalnMeta.Tests;

public sealed class FeatureHostTests
{
    private sealed record Feature(string Name);

    private sealed class Host : FeatureHost
    {
        public readonly List<string> Told = [];

        public Host()
        {
            MakeAll();
            Tell(calls => calls.Meet);
            Tell(calls => calls.Start);
        }

        private Feature Add(string name, params Feature[] needs) => Make(
            () => new Feature($"{name}({string.Join(",", needs.Select(it => it.Name))})"),
            it => new() { Meet = () => Told.Add($"{it.Name} meets"), Start = () => Told.Add($"{name} starts") }, name);

        /// <summary>
        /// Purse is read as an argument before Add runs, so it is made first although Army is
        /// declared first.
        /// </summary>
        internal Feature Army => field ??= Add("army", Purse);
        internal Feature Purse => field ??= Add("purse");
    }

    /// <summary>
    /// A only leads into the circle. B stays null until its Make returns, so C asks for B again
    /// while it is being made.
    /// </summary>
    private sealed class Circle : FeatureHost
    {
        public Circle() => MakeAll();

        internal Feature A => field ??= Make(() => new Feature(B.Name));
        internal Feature B => field ??= Make(() => new Feature(C.Name));
        internal Feature C => field ??= Make(() => new Feature(B.Name));
    }

    [Fact]
    public void WhoeverIsNeededComesFirstAndAllMeetBeforeAnybodyStarts() =>
        Assert.Equal(["purse() meets", "army(purse()) meets", "purse starts", "army starts"], new Host().Told);

    [Fact]
    public void ACircleNamesThoseInIt() => Assert.Contains("B needs C needs B", Assert.Throws<InvalidOperationException>(() => new Circle()).Message);
}
