// The player, the loader, languages, clock and log are shared by the whole process. What runs side by side does so in processes of its own (see Shares.cs).
[assembly: Xunit.CollectionBehavior(DisableTestParallelization = true)]
