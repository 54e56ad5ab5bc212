// Runs jobs on all cores, in threads that load the calling file again:
//
//   serve(job => paint(job));                                 // there it answers each job
//   const pictures = await sideBySide(__filename, drawings);  // the answers, in the order of the jobs
//
// Each thread takes the next job that is left, so the longest ones should come first. onAnswer(i, answer) hears of each at
// once, and the threads find "data" in workerData.
const os = require('os'),
  { Worker, isMainThread, parentPort } = require('worker_threads');

exports.serve = work => {
  if (!isMainThread) parentPort.on('message', ([i, job]) => parentPort.postMessage([i, work(job)]));
};

exports.sideBySide = async (file, jobs, { data, onAnswer = () => {} } = {}) => {
  const answers = [];
  let next = 0;
  const thread = () =>
    new Promise((done, fail) => {
      const worker = new Worker(file, { workerData: data }),
        give = () => {
          if (next < jobs.length) worker.postMessage([next, jobs[next++]]);
          else worker.terminate().then(done);
        };
      worker
        .on('message', ([i, answer]) => {
          answers[i] = answer;
          onAnswer(i, answer);
          give();
        })
        .on('error', fail);
      give();
    });
  await Promise.all(jobs.slice(0, os.cpus().length).map(thread));
  return answers;
};
