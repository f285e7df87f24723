// The player, the loader, languages, clock and log are shared by the whole process. The programs run side by side, which takes hardly longer.
[assembly: Xunit.CollectionBehavior(DisableTestParallelization = true)]
